#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/backend/player/PlayerRecords.h"

#include <optional>
#include <string>

namespace engine
{
class CanvasGroup;
class Label;
} // namespace engine

// Loot box opening: loads the safe's scenes over the menu, deals its cards after the drilling, and returns to the menu
// on a tap. To open a safe, broadcast `SetSafeReward`, call the backend, and send the event "OpenSafeReward"; the
// response may arrive at any time. If another screen opens meanwhile, for example the shop or a friend's party, the
// opening is abandoned. On the same object as MainMenuManager.
class SafeRewardManager final : public engine::Component
{
public:
	static inline int m_SafeID = 0; // kind of the current safe

	// Resets the state of the previous safe.
	void SetSafeReward(int inSafeId);
	void StartSafeReward();
	void ReceiveReward(OpenedSafeData inReward);
	void OnSafeRewardAnimEnded();
	void SceneLoaded() { _isLoaded = true; }
	const std::optional<OpenedSafeData>& ReceivedCards() const { return _receivedCards; }
	void StartOpening() {}
	void Clean();
	// For a player who goes to another screen. They keep the safe's contents.
	void AbandonOpening();

	void HandleEnabled() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task LoadDelayed();
	engine::Task DealAfterBlast();
	void ShowRewards();
	void ShowCards();
	void HandleRefused();
	void HandleScreenOpened(const std::string& inName);
	// Shows the menu's stage again, whatever has unloaded the scenes.
	void HandleSceneUnloaded(const std::string& inName);
	// Unloads the scenes and returns to the menu.
	void Leave();
	void Close();

	engine::Template TemplateCard;
	engine::Ref<engine::SceneObject> Grid;
	engine::Ref<engine::SceneObject> YouGotPanel;
	engine::Ref<engine::Label> NumCards;
	engine::Ref<engine::SceneObject> CurrencyPanel;
	engine::Ref<engine::CanvasGroup> CurrencyCanvas;
	engine::Ref<engine::Label> Cash;
	engine::Ref<engine::Label> Gold;
	engine::Ref<engine::SceneObject> GoldObject;
	engine::Ref<engine::SceneObject> GoOnHint; // shown when a tap returns to the menu
	// Scene behind the menu's screens. Hidden while the safe's scene covers it.
	engine::Ref<engine::SceneObject> MenuStage;

	bool _isStarted = true; // the explosion is over; also true without a safe
	bool _isShowed = false;
	bool _isLoaded = false;
	bool m_IsRefused = false; // the backend has refused the request
	std::optional<OpenedSafeData> _receivedCards;
	std::string _safeScene;
	float _touchDelay = 0.0f; // seconds since the cards were dealt
	std::string m_OldAciveScene;
	engine::TaskHandle m_Loading;
	engine::TaskHandle m_Dealing;
	bool m_IsOpening = false; // from `StartSafeReward` until its scenes are unloaded
	std::string m_OwnScreen;  // the screen that it opens itself next
	int m_StaleResponses = 0; // responses to ignore: their safes were abandoned
};
