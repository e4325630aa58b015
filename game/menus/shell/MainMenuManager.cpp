/*
 * Switches the menu between named screens and sends events to their reactions. StarScreen is the
 * centre: it records the name in _openScene and the time in m_OpenedAt, then shows and hides
 * elements by the lists in Menus. Game events try the menu bar first, then their table, then a
 * message of the same name; button events skip the bar. Taps and the back key look up the open
 * screen instead, and the recorded time and two flags decide whether they count. The badges of the
 * inventory are worked out separately from the player's cards.
 */
#include "game/menus/shell/MainMenuManager.h"

#include "engine/core/Application.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiNotice.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/MessageNames.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/input/actions/ControllRemapper.h"
#include "game/menus/dialogs/AdvisorManager.h"
#include "game/menus/dialogs/DeviceNotificationsManager.h"
#include "game/menus/dialogs/UiDialog.h"
#include "game/menus/settings/SettingsScreen.h"
#include "game/menus/shell/MenuAudioManager.h"
#include "game/menus/shell/TutorialManager.h"
#include "game/menus/tooltips/TooltipManager.h"
#include "game/menus/widgets/LocalizedText.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>
#include <unordered_map>

using engine::UiManager;

namespace
{

const engine::Registration<MainMenuManager> MAIN_MENU_MANAGER("MainMenuManager");

constexpr const char* SETTINGS = "SettingsMenu";
constexpr const char* SETTINGS_SCENE = NewMenus::MenuSettings::SettingsManager::SCENE;

// The second click of a double click must not close the screen that the first one has opened.
constexpr double DOUBLE_CLICK_SECONDS = 0.4;
// Ignores the back key for so long after the main menu has opened. The player may have meant a page that has just
// closed by itself, and doesn't want to quit.
constexpr double MIN_SECONDS_BEFORE_EXIT = 4.0;

// Returns the badge of a card's category. Characters and unknown categories have the first one.
std::size_t BadgeOf(Category inCategory)
{
	switch (inCategory)
	{
	case Category::Primary:
		return 1;
	case Category::Secondary:
		return 2;
	case Category::Mask:
		return 3;
	case Category::Armor:
		return 4;
	case Category::Throw:
		return 5;
	case Category::Ability:
		return 6;
	default:
		return 0;
	}
}

bool CanBeUpgraded(const InventoryItem& inItem)
{
	// Masks never count, however many cards there are. The null check must come first, because the
	// category is read through Token.
	if (inItem.Token == nullptr || inItem.Token->Category == Category::Mask)
	{
		return false;
	}
	// Asks for the price of the next level: an item of level 3 needs the cards listed for level 4.
	// If the list has no such entry the result is empty, and the item can't be upgraded. Having
	// exactly the required number is enough.
	const auto cards = PfGameData::CostOfLevel(PfGameData::CardsCost, inItem.Level + 1, inItem.Token->Rarity);
	return cards && inItem.NumTokens >= *cards;
}

} // namespace

void MenuBarItem::Describe(engine::RecordDescription<MenuBarItem>& outRecord)
{
	outRecord.Field("Copy", &MenuBarItem::Copy);
	outRecord.Field("EventName", &MenuBarItem::EventName);
	outRecord.Field("Obj", &MenuBarItem::Obj);
	outRecord.Field("MenuName", &MenuBarItem::MenuName);
	outRecord.Field("Icon", &MenuBarItem::Icon);
}

void ScreenData::Describe(engine::RecordDescription<ScreenData>& outRecord)
{
	outRecord.Field("Name", &ScreenData::Name);
	outRecord.Field("Interruptable", &ScreenData::Interruptable);
	outRecord.Field("UiElements", &ScreenData::UiElements);
}

void MainMenuManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("Selector", &MainMenuManager::Selector);
	outType.Field("SelectorText", &MainMenuManager::SelectorText);
	outType.Field("MenuBarItems", &MainMenuManager::MenuBarItems);
	outType.Field("InvNotification", &MainMenuManager::InvNotification);
	outType.Field("InvNotNumber", &MainMenuManager::InvNotNumber);
	outType.Field("InvTabsNotification", &MainMenuManager::InvTabsNotification);
	outType.Field("DeveloperSceneObject", &MainMenuManager::DeveloperSceneObject);
	outType.Field("Menus", &MainMenuManager::Menus);
	outType.Field("m_AudioTemplate", &MainMenuManager::m_AudioTemplate);
}

void MainMenuManager::HandleEnabled()
{
	// Taps and drags in the menu expect one finger. HandleDisabled switches several back on,
	// whatever was set before.
	engine::EventSystem::SetMultiTouch(false);
	Messenger<bool>::Listen(this, Messages::VoidTouchEnable, &MainMenuManager::SetVoidTouch);
	Listen(UiManager::OnGameEvent, &MainMenuManager::OnGameEvent);
	Listen(UiManager::OnButtonPressed, &MainMenuManager::OnButtonClicks);
	Listen(UiManager::OnBackPressed, &MainMenuManager::HandleBack);
	Listen(engine::Application::OnPaused, &MainMenuManager::OnPause);
	Listen(engine::Application::OnFocused, &MainMenuManager::HandleFocused);
}

void MainMenuManager::HandleDisabled()
{
	engine::EventSystem::SetMultiTouch(true);
}

// --- Screens ---

void MainMenuManager::StarScreen(const std::string& inName)
{
	// Recorded before anything else, and also for a name that Menus lacks. From here on the back
	// key and taps act for the new screen.
	_openScene = inName;
	// Starts both time limits, the one against double clicks and the one before the exit notice.
	m_OpenedAt = engine::Time::Now();
	if (_exitNoti)
	{
		// The player may have gone to another screen or into a match.
		_exitNoti->Hide();
	}
	if (inName != SETTINGS)
	{
		// An invitation may take the player away while the settings are still loading.
		m_LoadingSettings.Stop();
		// Runs on a change to any other screen, whether or not the settings have been open.
		engine::Scenes::Unload(SETTINGS_SCENE);
	}
	// "None" clears the way for a match or a safe reward, and menu music shouldn't start again
	// there.
	if (inName != "None")
	{
		ResumeMusic();
	}
	const auto screen = std::find_if(Menus.begin(), Menus.end(),
	                                 [&inName](const ScreenData& inScreen) { return inScreen.Name == inName; });
	if (screen != Menus.end())
	{
		ShowElements(*screen);
	}
	else
	{
		// With an unknown name the old elements stay visible, although _openScene has already
		// changed.
		engine::Log::Error("There is no screen '{}' in the Menus of NewMainMenu.xml", inName);
	}
	// Comes last, so that listeners find the elements already switched.
	OnScreenOpened(inName);
}

void MainMenuManager::ShowElements(const ScreenData& inScreen)
{
	// Taken once, before any change, and used by both loops. With MainMenu and MainMenuBar visible
	// and a screen that lists MainMenuBar and ShopMain, the first loop hides MainMenu, the second
	// shows ShopMain, and MainMenuBar isn't touched.
	const std::vector<std::string> visible = UiManager::VisibleNames();
	const auto contains = [](const std::vector<std::string>& inNames, const std::string& inElement) {
		return std::find(inNames.begin(), inNames.end(), inElement) != inNames.end();
	};
	std::vector<std::string> notices;
	for (const engine::UiNotice* notice : engine::FindComponents<engine::UiNotice>())
	{
		notices.push_back(notice->Holder().Name());
	}
	for (const std::string& element : visible)
	{
		// Notices, dialogs and elements with "Notification" in their name lie above the screens
		// and outlive a change of screen.
		const bool isOverScreens = contains(notices, element) || element.find("Notification") != std::string::npos ||
		                           element.starts_with(UiDialog::ELEMENT_PREFIX);
		if (!isOverScreens && !contains(inScreen.UiElements, element))
		{
			UiManager::Hide(element);
		}
	}
	for (const std::string& element : inScreen.UiElements)
	{
		if (!contains(visible, element))
		{
			UiManager::Show(element);
		}
	}
}

void MainMenuManager::OpenSettings()
{
	StarScreen(SETTINGS);
	// StarScreen has to come first, since for other names it stops this task. Keeping the task
	// lets a later change of screen cancel the load during its initial wait.
	m_LoadingSettings = StartTask(LoadScene(SETTINGS_SCENE));
}

bool MainMenuManager::IsInterruptableScene() const
{
	const auto isOfBar = [this](const MenuBarItem& inItem) { return inItem.MenuName == _openScene; };
	// Screens of the menu bar can be interrupted whatever their flag in Menus says. For the others
	// the flag decides, and an unknown screen can't be interrupted.
	if (std::any_of(MenuBarItems.begin(), MenuBarItems.end(), isOfBar))
	{
		return true;
	}
	const auto screen = std::find_if(Menus.begin(), Menus.end(),
	                                 [this](const ScreenData& inScreen) { return inScreen.Name == _openScene; });
	return screen != Menus.end() && screen->Interruptable;
}

const MenuBarItem* MainMenuManager::SearchMenuBarItem(std::string_view inEventName)
{
	const MenuBarItem* found = nullptr;
	// Goes through the whole list without stopping at a match, because the other icons have to be
	// dimmed as well. A name that fits no item therefore dims them all.
	for (const MenuBarItem& item : MenuBarItems)
	{
		const bool isMeant = item.EventName == inEventName;
		if (item.Icon)
		{
			item.Icon->SetColor(isMeant ? GlobalStrings::WhiteFull : GlobalStrings::White_HalfOpacity);
		}
		// If two items share an event name, the last one wins.
		found = isMeant ? &item : found;
	}
	// Callers read the position of Obj without a check, so an item without one is treated as not
	// found, even though its icon is lit.
	return found != nullptr && found->Obj ? found : nullptr;
}

void MainMenuManager::SetSelectBar(const MenuBarItem& inItem)
{
	if (Selector)
	{
		Selector->SetPosition(inItem.Obj->Position());
	}
	if (SelectorText)
	{
		SelectorText->SetKey(inItem.Copy);
	}
}

void MainMenuManager::OpenWithBar(const char* inBarEvent, const char* inScreen)
{
	// A missing bar item only leaves the selector where it is; the screen opens anyway. The screen
	// comes from the parameter and not from the item's MenuName.
	if (const MenuBarItem* item = SearchMenuBarItem(inBarEvent))
	{
		SetSelectBar(*item);
	}
	StarScreen(inScreen);
}

void MainMenuManager::OpenMainMenu()
{
	OpenWithBar("MenuBarMainMenu", "MainMenu");
	// Players who have skipped the tutorial come here.
	if (!ShowWelcomeReward() && AdvisorManager::ShowAdvisor(GlobalStrings::AdvisorMainMenu))
	{
		// Reached only if the welcome reward hasn't appeared and the main menu's advisor has. If
		// the reward comes up, the advisor isn't even asked and keeps its chance for a later
		// visit.
		DeviceNotificationsManager::ShowNotificationPrompt();
		Metrics::TutorialStep(28, "Rewards collected");
	}
}

// --- Events ---

void MainMenuManager::OnGameEvent(const std::string& inEventName)
{
	// The search also recolours the icons, so it has an effect even if it finds nothing.
	if (const MenuBarItem* item = SearchMenuBarItem(inEventName))
	{
		SetSelectBar(*item);
		StarScreen(item->MenuName);
		return;
	}
	Run(GameEvents(), inEventName);
}

bool MainMenuManager::KnowsGameEvent(const std::string& inEventName) const
{
	// Must follow what OnGameEvent and Run accept: table, message or bar item. Names that only the
	// button table has don't count.
	return GameEvents().contains(inEventName) || FindMessage(inEventName).value_or(Messages::None) != Messages::None ||
	       std::any_of(MenuBarItems.begin(), MenuBarItems.end(),
	                   [&inEventName](const MenuBarItem& inItem) { return inItem.EventName == inEventName; });
}

void MainMenuManager::OnButtonClicks(const std::string& inEventName)
{
	Run(ButtonEvents(), inEventName);
}

void MainMenuManager::Run(const Actions& inActions, const std::string& inEventName)
{
	if (const auto action = inActions.find(inEventName); action != inActions.end())
	{
		// A row wins over a message of the same name, which then isn't broadcast. A name that is
		// neither is dropped without a log entry.
		action->second(*this);
	}
	else if (const Messages message = FindMessage(inEventName).value_or(Messages::None); message != Messages::None)
	{
		Messenger<>::Broadcast(message);
	}
}

// --- Back key and taps outside all elements ---

void MainMenuManager::HandleLateUpdate()
{
	// This screen has no buttons, but says "Press to continue".
	const bool isKeyMeant =
	    _openScene == "EndSeason" && (engine::EventSystem::IsSubmitPressed() || Ui::Common::UiTools::IsSpacePressed());
	// The key of the end-of-season screen obeys the same guards as a tap. A press 0.3 seconds
	// after the screen has opened is dropped, and one after 0.5 seconds counts.
	if (!UiManager::AreClicksDisabled() && _voidTouchEnabled &&
	    engine::Time::Now() - m_OpenedAt > DOUBLE_CLICK_SECONDS && (isKeyMeant || Ui::Common::UiTools::IsNewTap(true)))
	{
		RunScreenAction(TapActions());
	}
}

void MainMenuManager::HandleBack()
{
	// Applies to the main menu only: a press after 3.9 seconds is ignored, one after 4.0 goes
	// through.
	const bool isHomeNew = _openScene == "MainMenu" && engine::Time::Now() - m_OpenedAt < MIN_SECONDS_BEFORE_EXIT;
	// While ControllRemapper waits for input, the key may be meant for it and must not close the
	// screen as well.
	if (_backIsEnabled && _voidTouchEnabled && !isHomeNew && !ControllRemapper::IsWaitingForInput())
	{
		OnBackButtonPressed();
	}
}

void MainMenuManager::EnableBackButton(bool inIsEnabled)
{
	// Static, so callers need no menu at hand. Without one the call does nothing, and the setting
	// isn't remembered for the next.
	if (MainMenuManager* menu = Instance())
	{
		menu->_backIsEnabled = inIsEnabled;
	}
}

void MainMenuManager::OnBackButtonPressed()
{
	// Happens even if the open screen has no action for the back key.
	Tipvane::TooltipManager::HideAll();
	// If a tap outside closes the screen, the back key does so, too.
	if (!RunScreenAction(BackActions()))
	{
		RunScreenAction(TapActions());
	}
}

bool MainMenuManager::RunScreenAction(const Actions& inActions)
{
	const auto action = inActions.find(_openScene);
	if (action == inActions.end())
	{
		return false;
	}
	// The action may open another screen and change _openScene. The iterator stays valid, because
	// it points into the table, which doesn't change.
	action->second(*this);
	// True means that a row exists, not that it has closed anything. It keeps the back key from
	// trying the tap table, too.
	return true;
}

void MainMenuManager::ShowExitNotification()
{
	// A notice that is already fading out counts as closed, so a new one is shown.
	if (_exitNoti && !_exitNoti->IsHiding())
	{
		PlayButtonSound();
		_exitNoti->Hide();
		_exitNoti = nullptr;
		return;
	}
	engine::NoticeRequest notice;
	notice.Template = "Exit Notification";
	notice.Buttons = {{.Name = "Accept - Button", .Action = [] { engine::Application::Quit(); }}};
	_exitNoti = UiManager::ShowNotice(notice);
}

// --- Others ---

void MainMenuManager::RecalculateInvNotifications()
{
	// All badges go out first, and the loop below lights those still needed. A category that has
	// lost its last upgrade thus loses its badge.
	for (const engine::Ref<engine::SceneObject>& badge : InvTabsNotification)
	{
		if (badge)
		{
			badge->SetActive(false);
		}
	}
	int count = 0;
	for (const auto& [name, item] : PfPlayerData::TokensInventory)
	{
		if (!CanBeUpgraded(item))
		{
			continue;
		}
		// Counts upgradable items, not the cards they have.
		++count;
		// BadgeOf returns 0 to 6, so InvTabsNotification needs seven entries. Single ones may be
		// empty.
		if (const engine::Ref<engine::SceneObject>& badge = InvTabsNotification[BadgeOf(item.Token->Category)])
		{
			badge->SetActive(true);
		}
	}
	if (InvNotification)
	{
		InvNotification->SetActive(count > 0);
	}
	// At zero the old number stays in the label, but the badge around it has just been switched
	// off.
	if (InvNotNumber && count > 0)
	{
		InvNotNumber->SetText(std::to_string(count));
	}
}

void MainMenuManager::OnLobbyInvitationAccepted()
{
	// Only the settings and the tutorial are closed here; other screens are left as they are.
	if (IsScreenOpen(SETTINGS))
	{
		Messenger<>::Broadcast(Messages::SettingsClose);
	}
	else if (auto* tutorial = GetComponent<TutorialManager>(); tutorial != nullptr && IsScreenOpen("TutorialSteps"))
	{
		tutorial->CloseTutorialScreens();
	}
}

void MainMenuManager::OpenFreeSafe()
{
	// A screen that fades out still receives the second click of a double click.
	if (!IsScreenOpen("MainMenu"))
	{
		return;
	}
	Messenger<int>::Broadcast(Messages::SetSafeReward, 0);
	// This event leads to the screen "None", so a further click fails the check above and doesn't
	// request a second safe.
	UiManager::SendGameEvent("OpenSafeReward");
	PfPlayerData::OpenFreeSafe();
}

engine::Task MainMenuManager::LoadScene(std::string inSceneName)
{
	// This pause gives StarScreen time to stop the task before anything loads. The name is passed
	// by value, so it lives on in the task while it waits.
	co_await engine::Seconds(0.5);
	// Additive, so that the menu's own scene stays loaded beneath.
	engine::Scenes::Load(inSceneName, engine::SceneLoad::Additive);
}

void MainMenuManager::PlayButtonSound()
{
	MenuAudioManager::Instance()->PlaySoundEffect(GlobalStrings::SoundMenuEnter);
}

void MainMenuManager::PlayNextSound()
{
	MenuAudioManager::Instance()->PlaySoundEffect(GlobalStrings::SoundSelectionNext);
}

void MainMenuManager::PlayBackSound()
{
	MenuAudioManager::Instance()->PlaySoundEffect(GlobalStrings::SoundMenuExit);
}
