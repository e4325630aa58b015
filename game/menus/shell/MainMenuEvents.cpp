/*
 * Holds four tables that map names to what the main menu does. Two are searched by the name of an
 * event, from the game or from a button, and two by the name of the open screen, for the back key
 * and for taps. Each table is built on the first call of its function and shared from then on, so
 * its rows capture nothing lasting and get the menu as a parameter. A row hides a message of the
 * same name, so even an empty action uses the event up. If the back table has no row for a screen,
 * the tap table decides.
 */
#include "game/menus/shell/MainMenuManager.h"

#include "engine/core/Scene.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/Metrics.h"
#include "game/core/messages/MessageNames.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/dialogs/AdvisorManager.h"
#include "game/menus/dialogs/EndSeasonManager.h"
#include "game/menus/loadouts/builds/NewLoadoutsManager.h"
#include "game/menus/loadouts/builds/UiGridLoadoutItemSelection.h"
#include "game/menus/loadouts/customization/UiLoadoutCustomization.h"
#include "game/menus/loadouts/inventory/UiGridInventoryMenu.h"
#include "game/menus/loadouts/inventory/UiItemInfo.h"
#include "game/menus/lobby/PrelobbyManagerRest.h"
#include "game/menus/profile/PortraitGridManager.h"
#include "game/menus/safes/OpenSafeSlotManager.h"
#include "game/menus/safes/UiFreeSafe.h"
#include "game/menus/shell/TutorialManager.h"
#include "game/menus/shop/ShopManager.h"
#include "game/menus/tooltips/TooltipManager.h"

#include <utility>

using GameDefs::GameMode;

// The menu's reactions to events of its screens and buttons, to the back key and to taps outside all elements. One row
// each.

namespace
{

// Runs the action if there is such a component on the menu's object.
template <class Part, class Action>
void With(const MainMenuManager& inMenu, Action inAction)
{
	if (Part* part = inMenu.GetComponent<Part>())
	{
		inAction(*part);
	}
}

// Closes the menu that is open over a list's item. It comes before the screen itself. Returns false if there is none.
template <class Choice>
bool CloseItemMenu()
{
	// With an item selected, the first back press only clears the selection and returns true. The
	// next one finds nullptr and returns false, and the caller then leaves the screen.
	if (Choice::SelectedItem() == nullptr)
	{
		return false;
	}
	Choice::SetSelectedItem(nullptr);
	MainMenuManager::PlayBackSound();
	return true;
}

} // namespace

// --- Events ---

const MainMenuManager::Actions& MainMenuManager::GameEvents()
{
	using Menu = MainMenuManager;
	// OnGameEvent asks the menu bar before this table, so a row whose name is also the event of a
	// bar item with an Obj never runs from there.
	static const Actions EVENTS = {
	    {"OpenLoadoutMenu", [](Menu&) {}},
	    {"OpenItemInfo", [](Menu& m) { m.StarScreen("ItemInfo"); }},
	    {"OpenInventory", [](Menu& m) { m.OpenWithBar("MenuBarInventory", "InventoryMain"); }},
	    {"OpenSafeSlot", [](Menu& m) { m.StarScreen("OpenSafeSlot"); }},
	    {"OpenMainMenu", [](Menu& m) { m.OpenMainMenu(); }},
	    {"OpenSafeReward",
	     [](Menu& m) {
		     Tipvane::TooltipManager::HideAll();
		     Messenger<>::Broadcast(Messages::StartSafeReward);
		     // "None" is the one name for which StarScreen doesn't resume the menu music.
		     m.StarScreen("None");
	     }},
	    {"OpenShop - Safe", [](Menu& m) { m.OpenWithBar("MenuBarShop", "ShopMain"); }},
	    {"OpenProMode", [](Menu& m) { m.StarScreen("ProMode"); }},
	    {"OpenPopupPurchaseOffer", [](Menu& m) { m.StarScreen("PopupOfferPurchase"); }},
	    {"OpenPopUpPurchaseCash", [](Menu& m) { m.StarScreen("PopUpPurchaseCash"); }},
	    {"OpenWelcomeScreen", [](Menu& m) { m.StarScreen("WelcomeScreen"); }},
	    {"ShowMainMenuSimpleTutorial",
	     [](Menu& m) {
		     // The screen opens before the tutorial starts, because StarScreen hides elements that
		     // aren't on the new screen's list. Anything the tutorial had shown earlier could
		     // vanish again.
		     m.StarScreen("TutorialSteps");
		     With<TutorialManager>(m, [](TutorialManager& t) { t.ShowMenuTutorial(); });
	     }},
	    {"OpenRankedPrelobby",
	     [](Menu& m) {
		     PlayButtonSound();
		     m.StarScreen("PreLobbyRanked");
	     }},
	    {"OpenCasualPrelobby",
	     [](Menu& m) {
		     PlayButtonSound();
		     m.StarScreen("PreLobbyCasual");
	     }},
	    {"StartRankedMatch",
	     [](Menu& m) {
		     // Must come before StartNewMatch, which reads the flag at once to choose the mode.
		     // With false the result is "Random", unless the player still has easy quick matches
		     // left.
		     GameMode::SetIsCasual(false);
		     m.StartNewMatch();
	     }},
	    {"StartCasualMatch",
	     [](Menu& m) {
		     // The flag is set before the prelobby starts, so that code which asks GameMode from
		     // then on sees a casual match.
		     GameMode::SetIsCasual(true);
		     With<PrelobbyManagerRest>(m, [](PrelobbyManagerRest& p) { p.StartCasualPrelobby(); });
	     }},
	    {"OpenInfamyUnlockInfo", [](Menu& m) { m.StarScreen("InfamyUnlockInfo"); }},
	    {"OpenInfamyUnlockPopup", [](Menu& m) { m.StarScreen("InfamyUnlock Popup"); }},
	    {"OpenInfamyDailyInfo", [](Menu& m) { m.StarScreen("InfamyDailyInfo"); }},
	    {"OpenMatchLobbyPWF", [](Menu& m) { m.StarScreen("LobbyPWF"); }},
	    {"OpenLoadoutMain", [](Menu& m) { m.OpenWithBar("MenuBarLoadout", "LoadoutMain"); }},
	    {"OpenLoadoutBuildConfig", [](Menu& m) { m.StarScreen("LoadoutBuildConfig"); }},
	    {"ShowNews", [](Menu& m) { m.StarScreen("NewsMenu"); }},
	    {"ShowFriends", [](Menu& m) { m.StarScreen("Friends"); }},
	};
	return EVENTS;
}

const MainMenuManager::Actions& MainMenuManager::ButtonEvents()
{
	using Menu = MainMenuManager;
	// "StartNewMatch" leaves the casual flag as the last choice has set it, unlike
	// "StartRankedMatch" and "StartCasualMatch" among the game events.
	static const Actions EVENTS = {
	    {"OpenSafe_Action", [](Menu&) { Messenger<>::Broadcast(Messages::OpenSafeAction); }},
	    {"StartNewMatch", [](Menu& m) { m.StartNewMatch(); }},
	    {"OpenDeveloperMenu", [](Menu&) {}},
	    {"OpenSettingsMenu",
	     [](Menu& m) {
		     AdvisorManager::ShowAdvisor(GlobalStrings::AdvisorSettings);
		     m.OpenSettings();
	     }},
	    {"ItemInfoEquip", [](Menu&) { Messenger<>::Broadcast(Messages::ItemInfoEquip); }},
	    {"ItemInfoUpgrade", [](Menu&) { Messenger<>::Broadcast(Messages::ItemInfoUpgrade); }},
	    {"FreeSafeButton", [](Menu& m) { UiFreeSafe::TryOpenFreeSafe([&m] { m.OpenFreeSafe(); }); }},
	    {"OpenPlayerProfile",
	     [](Menu& m) {
		     AdvisorManager::ShowAdvisor(GlobalStrings::AdvisorProfile);
		     m.StarScreen("PlayerProfile");
	     }},
	    {"do tutorial",
	     [](Menu& m) {
		     // SkipTutorial sends the same step with the same text, so this record alone doesn't
		     // tell whether the player started or skipped.
		     Metrics::TutorialStep(12, "Tutorial skipped or started");
		     m.StartTutorial();
	     }},
	    {"Skip Tutorial", [](Menu&) { SkipTutorial(); }},
	    {"OpenRankInfo", [](Menu& m) { m.StarScreen("RankInfo"); }},
	    {"Ranked Button",
	     [](Menu& m) {
		     GameMode::SetIsCasual(false);
		     With<PrelobbyManagerRest>(m, [](PrelobbyManagerRest& p) { p.StartRankedPrelobby(); });
	     }},
	    {"Casual Button", [](Menu&) {}},
	    {"PrelobbyBattle",
	     [](Menu& m) { With<PrelobbyManagerRest>(m, [](PrelobbyManagerRest& p) { p.BattleButtonPressed(); }); }},
	    {"LeaveSearch", [](Menu& m) { With<PrelobbyManagerRest>(m, [](PrelobbyManagerRest& p) { p.LeaveSearch(); }); }},
	    {"search_lobby_id",
	     [](Menu& m) { With<PrelobbyManagerRest>(m, [](PrelobbyManagerRest& p) { p.SearchLobbyIdPressed(); }); }},
	    {"SearchFriend", [](Menu&) { Messenger<>::Broadcast(Messages::SearchFriend); }},
	};
	return EVENTS;
}

// --- Back key and taps outside all elements ---

const MainMenuManager::Actions& MainMenuManager::BackActions()
{
	using Menu = MainMenuManager;
	// Static, because two rows below call it inside their own lambdas, which capture nothing.
	// leaveParty is only copied into the table and can be an ordinary local.
	static constexpr auto toMainMenu = [](Menu& m) {
		// Acts like a press on the bar: it moves the selector and opens the item's MenuName, but
		// doesn't go through OpenMainMenu with its reward and advisor. It needs a bar item with
		// this event name, because GameEvents has no such row.
		m.OnGameEvent("MenuBarMainMenu");
		PlayButtonSound();
	};
	constexpr auto leaveParty = [](Menu& m) {
		// Changes no screen here; what follows is up to ClosePrelobbyPressed.
		With<PrelobbyManagerRest>(m, [](PrelobbyManagerRest& p) { p.ClosePrelobbyPressed(); });
	};
	static const Actions ACTIONS = {
	    {"LoadoutMenu", toMainMenu},
	    {"InventoryMain",
	     [](Menu& m) {
		     if (!CloseItemMenu<UiGridInventoryMenu>())
		     {
			     toMainMenu(m);
		     }
	     }},
	    {"ShopMain", toMainMenu},
	    {"ProMode", toMainMenu},
	    {"InfamyUnlockInfo", toMainMenu},
	    {"PlayerProfile",
	     [](Menu& m) {
		     if (!CloseItemMenu<UiGridPortraitItemMenu>())
		     {
			     toMainMenu(m);
		     }
	     }},
	    {"LoadoutMain", toMainMenu},
	    {"RankInfo", // belongs to the profile
	     [](Menu& m) {
		     // Goes through the button table, so the profile opens just as from its button,
		     // advisor included. A tap outside leads from this screen to the main menu instead.
		     m.OnButtonClicks("OpenPlayerProfile");
		     PlayBackSound();
	     }},
	    {"InfamyDailyInfo", [](Menu&) { Messenger<>::Broadcast(Messages::InfamyDailyClose); }},
	    {"ItemInfo", [](Menu& m) { With<UiItemInfo>(m, [](UiItemInfo& i) { i.CloseItemInfo(); }); }},
	    {"MainMenu",
	     [](Menu& m) {
		     // Works as a switch: while the exit notice is shown, another call hides it.
		     m.ShowExitNotification();
		     PlayBackSound();
	     }},
	    {"SettingsMenu", [](Menu&) { Messenger<>::Broadcast(Messages::SettingsClose); }},
	    {"PreLobbyRanked", leaveParty},
	    {"PreLobbyCasual", leaveParty},
	    {"LobbyPWF",
	     [](Menu& m) {
		     With<PrelobbyManagerRest>(m, [](PrelobbyManagerRest& p) { p.LeaveSearch(); });
		     PlayBackSound();
	     }},
	    {"LoadoutBuildConfig",
	     [](Menu& m) {
		     // The close-up keeps an item selected, but its menu is out of sight.
		     const auto* looks = engine::FindComponent<UiLoadoutCustomization>();
		     const bool isCloseUp = looks != nullptr && looks->IsCloseUp();
		     // In the close-up the short circuit skips CloseItemMenu, so the selection stays and
		     // CloseBuildManager runs at once. Otherwise an open item menu uses up this press, and
		     // only the next one closes the build.
		     if (isCloseUp || !CloseItemMenu<UiGridLoadoutItemSelection>())
		     {
			     With<NewLoadoutsManager>(m, [](NewLoadoutsManager& l) { l.CloseBuildManager(); });
		     }
	     }},
	    {"NewsMenu",
	     [](Menu& m) {
		     m.OnGameEvent("MenuBarMainMenu");
		     PlayBackSound();
	     }},
	    {"TutorialSteps",
	     [](Menu& m) {
		     // Closes the tutorial's own screens while "TutorialSteps" is still the open one, and
		     // only then moves on.
		     With<TutorialManager>(m, [](TutorialManager& t) { t.CloseTutorialScreens(); });
		     // Someone who hasn't played the tutorial goes back to the welcome screen and chooses
		     // again there. The others reach the main menu.
		     m.OnGameEvent(PfPlayerData::TutorialPlayed ? "MenuBarMainMenu" : "OpenWelcomeScreen");
		     PlayBackSound();
	     }},
	};
	return ACTIONS;
}

const MainMenuManager::Actions& MainMenuManager::TapActions()
{
	using Menu = MainMenuManager;
	constexpr auto toMainMenu = [](Menu& m) {
		// Unlike the back key's version, this runs the row "OpenMainMenu", so the welcome reward
		// or the main menu's advisor may follow.
		m.OnGameEvent("OpenMainMenu");
		PlayBackSound();
	};
	constexpr auto toMainMenuOn = [](Menu& m) {
		m.OnGameEvent("OpenMainMenu");
		PlayButtonSound();
	};
	// A screen without a row ignores taps, for example "MainMenu" and "ShopMain". Rows that exist
	// only here, such as "OpenSafeSlot" and "Friends", serve the back key as well. "InventoryMain"
	// has a row in both tables, and here a tap merely clears the selection and never leaves the
	// screen.
	static const Actions ACTIONS = {
	    {"ItemInfo", [](Menu& m) { With<UiItemInfo>(m, [](UiItemInfo& i) { i.CloseItemInfo(); }); }},
	    {"InventoryMain", [](Menu&) { UiGridInventoryMenu::SetSelectedItem(nullptr); }},
	    {"OpenSafeSlot",
	     [](Menu& m) {
		     With<OpenSafeSlotManager>(m, [](OpenSafeSlotManager& s) { s.ForceClose(); });
		     PlayBackSound();
	     }},
	    {"EndSeason",
	     [](Menu& m) {
		     // Capturing the menu by reference is fine, because With runs the lambda before it
		     // returns.
		     With<EndSeasonManager>(m, [&m](EndSeasonManager& s) {
			     // As long as ScreenTouched returns false, the tap counts as handled but the
			     // screen stays open. Several taps may therefore be needed to reach the main menu.
			     if (s.ScreenTouched())
			     {
				     m.OnGameEvent("OpenMainMenu");
				     PlayBackSound();
			     }
		     });
	     }},
	    {"PopupOfferPurchase",
	     [](Menu&) {
		     // Leaves the popup for a section of the shop, not for the main menu.
		     ShopManager::OpenShop_DailyOffers();
		     PlayBackSound();
	     }},
	    {"PopUpPurchaseCash",
	     [](Menu&) {
		     ShopManager::OpenShop_Cash();
		     PlayBackSound();
	     }},
	    {"RankInfo", toMainMenu},
	    {"PlayerProfile", toMainMenu},
	    {"InfamyUnlockInfo", toMainMenu},
	    {"InfamyDailyInfo", [](Menu&) { Messenger<>::Broadcast(Messages::InfamyDailyClose); }},
	    {"SettingsMenu", [](Menu&) { Messenger<>::Broadcast(Messages::SettingsClose); }},
	    {"LoadoutBuildConfig",
	     [](Menu& m) { With<NewLoadoutsManager>(m, [](NewLoadoutsManager& l) { l.CloseBuildManager(); }); }},
	    {"NewsMenu", toMainMenuOn},
	    {"Friends", toMainMenuOn},
	};
	return ACTIONS;
}
