#pragma once

#include "engine/core/Component.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class ResourceLoader_ImageSprite;
class ResourceLoader_SpriteRenderer;

namespace engine
{
class InputField;
class Label;
class NamedButton;
} // namespace engine

// Leads a new player through the menu: he chooses a name, gets his first safe, and is shown how to play. Beside the
// MainMenuManager.
class TutorialManager final : public engine::Component
{
public:
	bool TutorialIsActive = false; // its pages are to be seen

	// --- The name ---
	void InputBoxChanged(const std::string& inText);
	void HandleLeft(const std::string& inText);
	void HandleSubmitted(const std::string& inText);
	void SendNewName();
	void UserNameChanged(bool inIsChanged, int inErrorCode);

	// --- The first safe; it only shows what the account has already ---
	void OpenWelcomeReward();

	// --- The pages, in a scene of their own ---
	// All of them. Without a callback they lead to the main menu.
	void ShowMenuTutorial(std::function<void()> inOnCloseCallback = {});
	// Only the element of that name; the callback is called once, when the player has read it.
	void ShowSingleStep(const std::string& inElementName, std::function<void()> inOnCloseCallback);
	void MenuTutorialIsActive(bool inIsActive);
	void StartTutorialScreens() { StartTask(ShowScreens()); }
	void CloseTutorialScreens();

	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task LoadTutorialScene();
	engine::Task ShowScreens();
	void RemoveScreens();
	void HandleScreenOpened(const std::string& inName);
	// While the backend is asked nothing can be changed.
	void SetIsAsking(bool inIsAsking);
	// A gamepad writes nothing: whoever holds one is offered a name that he only has to accept.
	void OfferName();

	engine::Ref<engine::NamedButton> OkButton;
	engine::Ref<engine::Label> OkText;
	engine::Ref<engine::Label> FeedbackText;
	engine::Ref<engine::InputField> InputText;
	std::string Botnames; // the text resource with the bots' names

	std::string _name; // as it is being written
	std::string m_Offered;
	bool _tutorialShowFull = false;
	std::string _singleElementToShow;
	std::function<void()> _onCloseCallback;
	engine::TaskHandle m_Loading;
};

// The pages of the tutorial; a tap anywhere turns them.
class UiTutorialScreens final : public engine::Component
{
public:
	void TutorialTap();
	void IsFullTutorial(bool inIsFull) { _showFullTutorial = inIsFull; }
	void ForceCloseTutorial();
	void OnInitTransitionEnded();
	void OnHideFinished();

	void HandleEnabled() override { StartTask(TellWhenReady()); }
	void HandleDisabled() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task TellWhenReady();

	// Whose pictures it waits for.
	std::vector<engine::Ref<ResourceLoader_ImageSprite>> m_ResourceLoaderImageSprites;
	std::vector<engine::Ref<ResourceLoader_SpriteRenderer>> m_ResourceLoaderSpriteRenderers;

	bool _showFullTutorial = true;

	static inline int _tutoStep = 0;
	static inline std::int64_t _tutTime = 0; // milliseconds of the last tap that counted
};

// Asks a new player for his name as soon as its scene runs.
class NewPlayerHandler final : public engine::Component
{
public:
	static bool IsNewPlayer() { return s_IsNewPlayer; }
	static void SetIsNewPlayer(bool inIsNew) { s_IsNewPlayer = inIsNew; }

	void HandleStarted() override;

private:
	static inline bool s_IsNewPlayer = false;
};
