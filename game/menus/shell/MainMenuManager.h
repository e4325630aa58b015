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

// An entry of the bar that leads through the menu.
struct MenuBarItem
{
	std::string Copy;                     // the key of its label
	std::string EventName;                // selects it
	engine::Ref<engine::SceneObject> Obj; // where the marker goes; an entry without it is none
	std::string MenuName;                 // the screen that it opens
	engine::Ref<engine::Image> Icon;

	static void Describe(engine::RecordDescription<MenuBarItem>& outRecord);
};

// A screen is a set of elements that the UiManager knows by name.
struct ScreenData
{
	std::string Name;
	bool Interruptable = false; // an invitation may be shown over it
	std::vector<std::string> UiElements;

	static void Describe(engine::RecordDescription<ScreenData>& outRecord);
};

// The main menu: opens its screens by name, hears what their buttons say, leads back from each of them, and starts the
// matches. There is none during a match.
class MainMenuManager final : public Singletons::ComponentSingleton<MainMenuManager>, public AppRestart
{
public:
	// --- Screens ---
	// "None" for no screen at all. Messages stay.
	void StarScreen(const std::string& inName);
	// For whatever lies over the screens, and goes when another one opens.
	static inline engine::Event<const std::string&> OnScreenOpened;
	bool IsScreenOpen(std::string_view inName) const { return _openScene == inName; }
	bool IsInterruptableScene() const;

	// The entry of that event, whose icon is lit; none when there is none.
	const MenuBarItem* SearchMenuBarItem(std::string_view inEventName);
	void SetSelectBar(const MenuBarItem& inItem);

	// What the screens say: a name that no table knows is a message for everybody.
	void OnGameEvent(const std::string& inEventName);
	void OnButtonClicks(const std::string& inEventName);
	// Whether such an event does anything.
	bool KnowsGameEvent(const std::string& inEventName) const;

	// What no notice has wanted.
	void OnBackButtonPressed();
	void ShowExitNotification();
	// Of the present menu, if there is one.
	static void EnableBackButton(bool inIsEnabled);
	// Whether the back key and taps beside all elements count.
	void SetVoidTouch(bool inIsEnabled) { _voidTouchEnabled = inIsEnabled; }

	// How many cards can be upgraded.
	void RecalculateInvNotifications();
	// The player follows a friend, whatever he was doing.
	void OnLobbyInvitationAccepted();
	void OpenFreeSafe();
	static engine::Task LoadScene(std::string inSceneName);

	static void PlayButtonSound();
	static void PlayNextSound();
	static void PlayBackSound();

	// --- Its life ---
	// Shows again and again that this device still uses the account.
	static engine::Task WaitAndSendLoginData();
	// Offers, rewards and wins of the day, or week, are over at midnight, wherever the player stands then.
	static engine::Task RefreshAtMidnight();
	static void OpenStoreLink();
	void OnPause(bool inIsPaused);
	// Whoever was away for long starts over, since nothing of his may be true any more. Milliseconds of his own clock.
	static void RestartAfterLongPause(bool inIsPaused, std::int64_t inNow);
	// The same for losing and regaining the focus, which doesn't count while the player is in a party.
	static void NoteFocus(bool inIsFocused, std::int64_t inNow);

	// --- Matches ---
	// What to search for: new players get easy matches first.
	static std::string ChooseMatchMode();
	void StartNewMatch();
	static engine::Task StartNewMatchTask();
	static engine::Task StartNewMatchInternal(std::string inOverrideGameMode);
	void StartTutorial();
	// The player knows the game already.
	static void SkipTutorial();

	void HandleCreated() override;
	void HandleStarted() override { Enter(); }
	void HandleEnabled() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	using Actions = std::unordered_map<std::string_view, void (*)(MainMenuManager&)>;

	// By the event's name.
	static const Actions& GameEvents();
	static const Actions& ButtonEvents();
	void Run(const Actions& inActions, const std::string& inEventName);
	// By the open screen's name: the back key, and a tap beside all elements.
	static const Actions& BackActions();
	static const Actions& TapActions();
	bool Answer(const Actions& inActions);
	void HandleBack();
	void ShowElements(const ScreenData& inScreen);
	void OpenSettings();
	void OpenWithBar(const char* inBarEvent, const char* inScreen);
	void OpenMainMenu();

	// From the loaded data to the first screen.
	void Enter();
	void OpenFirstScreen();
	// His first goods; false when he has them.
	bool GreetNewcomer();
	void ShowMigrationNotice();
	void ShowMigrationBlock();
	void HandleFocused(bool inIsFocused);
	static engine::Task DestroyMusicManager();
	void ResumeMusic();

	engine::Ref<engine::SceneObject> Selector; // the bar's marker
	engine::Ref<LocalizedText> SelectorText;
	std::vector<MenuBarItem> MenuBarItems;
	engine::Ref<engine::SceneObject> InvNotification;
	engine::Ref<engine::Label> InvNotNumber;
	std::array<engine::Ref<engine::SceneObject>, 7> InvTabsNotification; // one a tab of the inventory
	std::vector<engine::Ref<engine::SceneObject>> DeveloperSceneObject;  // never seen by players
	std::vector<ScreenData> Menus;
	engine::Template m_AudioTemplate; // the music, for whoever comes back from where it has ended

	bool _voidTouchEnabled = true;
	std::string _openScene;
	double m_OpenedAt = 0.0; // the present screen
	bool _backIsEnabled = false;
	engine::Ref<engine::UiNotice> _exitNoti;
	engine::TaskHandle m_LoadingSettings;
	engine::TaskHandle m_EndingMusic;

	static inline std::int64_t _pausedTime = 0; // milliseconds; 0 or less when no pause counts
};
