#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/core/Template.h"
#include "game/assets/startup/AppRestart.h"
#include "game/core/scene/ComponentSingleton.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class LocalizedText;

namespace engine
{
class Image;
class Label;
class UiNotice;
template <class Record>
class RecordDescription;
} // namespace engine

// Entry of the menu's navigation bar.
struct MenuBarItem
{
	std::string Copy;                     // text key of its label
	std::string EventName;                // event that selects it
	engine::Ref<engine::SceneObject> Obj; // place of the selection marker; unselectable without it
	std::string MenuName;                 // screen that it opens
	engine::Ref<engine::Image> Icon;

	static void Describe(engine::RecordDescription<MenuBarItem>& outRecord);
};

// A screen is a set of UI elements, which the UiManager finds by name.
struct ScreenData
{
	std::string Name;
	bool Interruptable = false; // invitations may be shown over it
	std::vector<std::string> UiElements;

	static void Describe(engine::RecordDescription<ScreenData>& outRecord);
};

// The main menu: opens its screens by name, handles their events and the back key, and starts matches. Doesn't exist
// during a match.
class MainMenuManager final : public Singletons::ComponentSingleton<MainMenuManager>, public AppRestart
{
public:
	// --- Screens ---
	// "None" closes all screens. Notices and dialogs stay open.
	void StarScreen(const std::string& inName);
	// For overlays that close when another screen opens.
	static inline engine::Event<const std::string&> OnScreenOpened;
	bool IsScreenOpen(std::string_view inName) const { return _openScene == inName; }
	bool IsInterruptableScene() const;

	// Returns the bar's entry for that event and highlights its icon. Returns nullptr if there is none.
	const MenuBarItem* SearchMenuBarItem(std::string_view inEventName);
	void SetSelectBar(const MenuBarItem& inItem);

	// Run the action of a screen's or button's event. If it has none, broadcast the message of that name, if there is
	// one.
	void OnGameEvent(const std::string& inEventName);
	void OnButtonClicks(const std::string& inEventName);

	// Handles the back key, unless a notice has used it.
	void OnBackButtonPressed();
	void ShowExitNotification();
	// Does nothing if there is no menu.
	static void EnableBackButton(bool inIsEnabled);
	// Whether the back key and taps outside all elements have an effect.
	void SetVoidTouch(bool inIsEnabled) { _voidTouchEnabled = inIsEnabled; }

	// Updates the badges for cards that can be upgraded.
	void RecalculateInvNotifications();
	// Closes the settings or the tutorial, which would cover the party's screen.
	void OnLobbyInvitationAccepted();
	void OpenFreeSafe();
	static engine::Task LoadScene(std::string inSceneName);

	static void PlayButtonSound();
	static void PlayBackSound();

	// --- Lifecycle ---
	// Reports regularly that this device still uses the account.
	static engine::Task WaitAndSendLoginData();
	// Reloads the account at midnight, when daily and weekly offers, rewards and wins expire.
	static engine::Task RefreshAtMidnight();
	static void OpenStoreLink();
	void OnPause(bool inIsPaused);
	// Restarts the game after a long pause, because all loaded data may be stale. inNow is the local clock in
	// milliseconds.
	static void RestartAfterLongPause(bool inIsPaused, std::int64_t inNow);
	// Like RestartAfterLongPause, but for losing and regaining the focus, which doesn't count while the player is in a
	// party.
	static void NoteFocus(bool inIsFocused, std::int64_t inNow);

	// --- Matches ---
	// Returns the mode to search for. New players get easy matches first.
	static std::string ChooseMatchMode();
	void StartNewMatch();
	static engine::Task StartNewMatchTask();
	static engine::Task StartNewMatchInternal(std::string inOverrideGameMode);
	void StartTutorial();
	// Skips the tutorial for players who already know the game.
	static void SkipTutorial();

	void HandleCreated() override;
	void HandleStarted() override { Enter(); }
	void HandleEnabled() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Whether the event has an effect.
	bool KnowsGameEvent(const std::string& inEventName) const;
	static void PlayNextSound();

private:
	using Actions = std::unordered_map<std::string_view, void (*)(MainMenuManager&)>;

	// Actions by event name.
	static const Actions& GameEvents();
	static const Actions& ButtonEvents();
	void Run(const Actions& inActions, const std::string& inEventName);
	// Actions by the name of the open screen, for the back key and for a tap outside all elements.
	static const Actions& BackActions();
	static const Actions& TapActions();
	bool RunScreenAction(const Actions& inActions);
	void HandleBack();
	void ShowElements(const ScreenData& inScreen);
	void OpenSettings();
	void OpenWithBar(const char* inBarEvent, const char* inScreen);
	void OpenMainMenu();

	// Opens the first screen after the data was loaded, unless a notice has to come first.
	void Enter();
	void OpenFirstScreen();
	// Shows new players their first safe. Returns false if they have already seen it.
	bool ShowWelcomeReward();
	void ShowMigrationNotice();
	void ShowMigrationBlock();
	void HandleFocused(bool inIsFocused);
	static engine::Task DestroyMusicManager();
	void ResumeMusic();

	engine::Ref<engine::SceneObject> Selector; // marker of the navigation bar
	engine::Ref<LocalizedText> SelectorText;
	std::vector<MenuBarItem> MenuBarItems;
	engine::Ref<engine::SceneObject> InvNotification;
	engine::Ref<engine::Label> InvNotNumber;
	std::array<engine::Ref<engine::SceneObject>, 7> InvTabsNotification; // one per inventory tab
	std::vector<engine::Ref<engine::SceneObject>> DeveloperSceneObject;  // always hidden
	std::vector<ScreenData> Menus;
	engine::Template m_AudioTemplate; // the music, to start it again

	bool _voidTouchEnabled = true;
	std::string _openScene;
	double m_OpenedAt = 0.0; // when the current screen was opened
	bool _backIsEnabled = false;
	engine::Ref<engine::UiNotice> _exitNoti;
	engine::TaskHandle m_LoadingSettings;
	engine::TaskHandle m_EndingMusic;

	static inline std::int64_t _pausedTime = 0; // in milliseconds; 0 or less: no pause
};
