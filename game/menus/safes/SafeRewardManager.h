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

// Opens a safe before the player's eyes: its scenes lie over the menu while it is drilled, then its cards are dealt,
// and a tap leads back. Whoever opens one says which (`SetSafeReward`), asks the backend, and sends the event
// "OpenSafeReward"; the answer may come at any moment. Any other screen that opens meanwhile ends it: his purse leads
// to the shop, a friend to his party. Beside the MainMenuManager.
class SafeRewardManager final : public engine::Component
{
public:
	static inline int m_SafeID = 0; // the kind of the present one

	// Begins anew: whatever is left of the one before is forgotten.
	void SetSafeReward(int inSafeId);
	void StartSafeReward();
	void ReceiveReward(OpenedSafeData inReward);
	void OnSafeRewardAnimEnded();
	void SceneLoaded() { _isLoaded = true; }
	const std::optional<OpenedSafeData>& ReceivedCards() const { return _receivedCards; }
	void StartOpening() {}
	void Clean();
	// The player has been led elsewhere. What it holds is his all the same.
	void AbandonOpening();

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task LoadDelayed();
	engine::Task DealAfterBlast();
	void ShowRewards();
	void ShowCards();
	void HandleRefused();
	void HandleScreenOpened(const std::string& inName);
	// Whoever took the scenes away: the menu is seen again.
	void HandleSceneUnloaded(const std::string& inName);
	// Back to the menu; the scenes go.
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
	engine::Ref<engine::SceneObject> GoOnHint; // shown as soon as a tap leads back
	// What stands behind the menu's screens, and would only be drawn under the safe.
	engine::Ref<engine::SceneObject> MenuStage;

	bool _isStarted = true; // its drill has done its work; also while there is none
	bool _isShowed = false;
	bool _isLoaded = false;
	bool m_IsRefused = false; // by the backend
	std::optional<OpenedSafeData> _receivedCards;
	std::string _safeScene;
	float _touchDelay = 0.0f; // seconds since the cards were dealt
	std::string m_OldAciveScene;
	engine::TaskHandle m_Loading;
	engine::TaskHandle m_Dealing;
	bool m_IsOpening = false; // from its event until its scenes go
	std::string m_OwnScreen;  // the one that it opens itself next
	int m_StaleResponses = 0; // of safes that he has left before their cards came
};
