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

// Onboarding of new players in the menu: the choice of a name, the first safe and the tutorial pages. On the same
// object as MainMenuManager.
class TutorialManager final : public engine::Component
{
public:
	bool TutorialIsActive = false; // its pages are visible

	// --- Player name ---
	void InputBoxChanged(const std::string& inText);
	void HandleEndEdit(const std::string& inText);
	void HandleSubmitted(const std::string& inText);
	void SendNewName();
	void UserNameChanged(bool inIsChanged, int inErrorCode);

	// --- First safe, which only displays what the account already has ---
	void OpenWelcomeReward();

	// --- Tutorial pages, in a separate scene ---
	// Shows all pages. Without a callback, closing them opens the main menu, or the welcome screen for new players.
	void ShowMenuTutorial(std::function<void()> inOnCloseCallback = {});
	// Shows only the element of that name. The callback is called once, when the player closes it.
	void ShowSingleStep(const std::string& inElementName, std::function<void()> inOnCloseCallback);
	void MenuTutorialIsActive(bool inIsActive);
	void StartTutorialScreens() { StartTask(ShowScreens()); }
	void CloseTutorialScreens();

	void HandleEnabled() override;
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task LoadTutorialScene();
	engine::Task ShowScreens();
	void RemoveScreens();
	void HandleScreenOpened(const std::string& inName);
	// Locks the input while the backend checks the name.
	void SetIsWaitingForBackend(bool inIsAsking);
	// Suggests a random name that the player only has to accept, because a gamepad can't type.
	void SuggestName();

	engine::Ref<engine::NamedButton> OkButton;
	engine::Ref<engine::Label> OkText;
	engine::Ref<engine::Label> FeedbackText;
	engine::Ref<engine::InputField> InputText;
	std::string Botnames; // the text resource with the bots' names

	std::string _name; // as typed so far
	std::string m_Offered;
	bool _tutorialShowFull = false;
	std::string _singleElementToShow;
	std::function<void()> _onCloseCallback;
	engine::TaskHandle m_Loading;
};

// The tutorial's pages. A tap anywhere turns to the next one.
class UiTutorialScreens final : public engine::Component
{
public:
	void TutorialTap();
	void IsFullTutorial(bool inIsFull) { _showFullTutorial = inIsFull; }
	void ForceCloseTutorial();
	void OnInitTransitionEnded();
	void OnHideFinished();

	void HandleEnabled() override { StartTask(ShowWhenLoaded()); }
	void HandleDisabled() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task ShowWhenLoaded();

	// The pages are shown once these have loaded their images.
	std::vector<engine::Ref<ResourceLoader_ImageSprite>> m_ResourceLoaderImageSprites;
	std::vector<engine::Ref<ResourceLoader_SpriteRenderer>> m_ResourceLoaderSpriteRenderers;

	bool _showFullTutorial = true;

	static inline int _tutoStep = 0;
	static inline std::int64_t _tutTime = 0; // last tap that counted, in milliseconds
};
