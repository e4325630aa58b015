/*
 * Takes the menu from its creation to its end, and the player from there into matches. Enter comes
 * after HandleCreated and first checks what may bar the way: a migration or another device. Only
 * when nothing does, it starts the background loops, opens the first screen and looks for a match
 * to rejoin. Losing focus or pausing notes a time in _pausedTime, and a return after too long
 * restarts the app. Matches and the tutorial set their mode first and then let LobbyManager
 * connect, while m_EndingMusic links the end of the music to its possible resumption.
 */
#include "game/menus/shell/MainMenuManager.h"

#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/Dates.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/fx/audio/MusicManager.h"
#include "game/menus/dialogs/AdvisorManager.h"
#include "game/menus/dialogs/UiDialog.h"
#include "game/menus/format/MenuNotices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/lobby/PrelobbyManagerRest.h"
#include "game/menus/shell/TutorialManager.h"
#include "game/menus/startup/GameController.h"
#include "game/menus/widgets/LocalizedText.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/server/lobby/RejoinGameHandler.h"

#include <utility>

using engine::UiManager;
using GameDefs::GameMode;
using NewMenus::Utils::GetText;

namespace
{

constexpr double SECONDS_BETWEEN_LOGIN_RECORDS = 180.0;
constexpr double SECONDS_BEFORE_NEXT_LOAD = 30.0; // between attempts, if there is no response
constexpr std::int64_t MAX_PAUSE = 240'000;       // in milliseconds

// Store page of the app that takes over the accounts. Empty, because only phones have stores.
std::string MigrationStoreLink()
{
	return {};
}

// Closes all notices, so that none covers a match. Errors stay, because the code that has shown one continues only when
// the player closes it.
void CloseNotices()
{
	for (engine::UiNotice* notice : engine::FindComponents<engine::UiNotice>(true))
	{
		// Notices that the back key can't close stay as well.
		if (notice->ClosesOnBack() && notice->Holder().Name() != PfBridge::DefaultErrorMessageTemplate)
		{
			notice->Hide();
		}
	}
}

bool HasChosenName()
{
	const UserAccountInfo& account = PfPlayerData::AccountInfo;
	// A name equal to the PlayFabId counts as not chosen, just like an empty one, so
	// OpenFirstScreen asks for a name in both cases.
	return !account.TitleInfo.DisplayName.empty() && account.TitleInfo.DisplayName != account.PlayFabId;
}

} // namespace

// --- Startup ---

void MainMenuManager::HandleCreated()
{
	Metrics::MainMenuLoading();
	ClearAlreadyLoading();
	// Zero means that no pause has been noted, so a first return without a pause can't cause a
	// restart.
	_pausedTime = 0;
	ComponentSingleton::HandleCreated();
	// There is no return after the restart, so the steps below run in this case too and must cope
	// without loaded data.
	if (!GameController::IsDataLoaded)
	{
		RestarApp();
	}
	for (const engine::Ref<engine::SceneObject>& object : DeveloperSceneObject)
	{
		if (object)
		{
			object->SetActive(false);
		}
	}
	if (SelectorText && !MenuBarItems.empty())
	{
		SelectorText->SetKey(MenuBarItems.front().Copy);
	}
	// Covers later changes of the inventory. For what is loaded already, Enter calls the method
	// itself.
	PfPlayerData::OnInventoryChanged.Add(this, &MainMenuManager::RecalculateInvNotifications);
	LoadingScreen::ActivateCamera();
}

void MainMenuManager::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	UiDialogManager::DestroyAll();
	CloseNotices();
	AdvisorManager::Forget();
}

void MainMenuManager::Enter()
{
	// ShowMigrationBlock leaves clicks disabled, and an entry after it must not inherit that.
	UiManager::ForceEnableClicks();
	// Without a status, 2 stands in, which passes both checks below: 0 shows a notice once, and 1
	// keeps the player out.
	const int migration = PfPlayerData::MigrationStatus ? PfPlayerData::MigrationStatus->Status : 2;
	if (migration == 0 && !PfPlayerData::MigrationChecked)
	{
		ShowMigrationNotice();
		return;
	}
	if (migration == 1)
	{
		ShowMigrationBlock();
		return;
	}
	if (PfAuthentication::AnotherDeviceConnected)
	{
		engine::NoticeRequest notice;
		notice.Template = "AnotherDevice_PopUp";
		notice.Buttons = {{.Name = "Update - Button", .Action = &MainMenuManager::RestarApp}};
		UiManager::ShowNotice(notice);
		return;
	}
	// The loops start only after the checks. A pass that ends at the migration notice has started
	// nothing, so the second pass, when the notice is closed, doesn't double them.
	StartTask(WaitAndSendLoginData());
	StartTask(RefreshAtMidnight());
	_backIsEnabled = true; // set first: a dialog may disable it again
	OpenFirstScreen();
	// Looks for a match to rejoin, whatever the first screen is, because the match doesn't wait.
	if (auto* rejoin = GetComponent<RejoinGameHandler>())
	{
		rejoin->StartTask(rejoin->CheckForOldLobbyToRejoin());
	}
	// Called for its side effect of lighting the icon of the main menu. StarScreen doesn't touch
	// the bar.
	SearchMenuBarItem("MenuBarMainMenu");
	RecalculateInvNotifications();
}

void MainMenuManager::OpenFirstScreen()
{
	// The order is one of priority: name, tutorial, end of season, main menu. Only one of them
	// opens per entry.
	if (!HasChosenName())
	{
		StarScreen("SetNameScreen");
		Metrics::TutorialStep(110, "Player name popup displayed");
		return;
	}
	if (!PfPlayerData::TutorialPlayed)
	{
		StarScreen("WelcomeScreen");
		return;
	}
	// Zero still opens the screen; a negative value or no data skips it.
	if (PfGameData::SeasonReward && PfGameData::SeasonReward->SeasonReward >= 0)
	{
		StarScreen("EndSeason");
		return;
	}
	StarScreen("MainMenu");
	ShowWelcomeReward();
	// IsRankedUnlocked must stand first, because ShowAdvisor has an effect and must not run for
	// players without ranked mode. The event is tracked only if the advisor has really appeared.
	if (PfPlayerData::IsRankedUnlocked() && AdvisorManager::ShowAdvisor(GlobalStrings::AdvisorRankedUnlock))
	{
		AppsFlyerManager::TrackEvent("ranked_mode_unlocked");
	}
}

bool MainMenuManager::ShowWelcomeReward()
{
	// The action runs later, when the menu may be gone, so it holds a Ref and checks it.
	const auto openReward = [tutorial = engine::Ref<TutorialManager>(GetComponent<TutorialManager>())] {
		if (tutorial)
		{
			tutorial->OpenWelcomeReward();
		}
	};
	// False tells OpenMainMenu that the way is free for its own advisor. The two records below are
	// sent only with the reward.
	if (!AdvisorManager::ShowAdvisor(GlobalStrings::AdvisorWelcomeReward, openReward))
	{
		return false;
	}
	Metrics::TutorialStep(26, "Main menu displayed");
	AppsFlyerManager::TrackEvent("tutorial_finished");
	return true;
}

void MainMenuManager::ShowMigrationNotice()
{
	engine::NoticeRequest notice;
	notice.Template = "Migration_Info_Popup";
	notice.Title = GetText("Migration_Title0");
	// The date can be read without a check, because Enter comes here only with a real status of 0;
	// its substitute is 2.
	notice.Message = GetText("Mirgation_Status0", Dates::LongDate(PfPlayerData::MigrationStatus->Date));
	notice.OnHidden = [menu = engine::Ref<MainMenuManager>(this)] {
		if (menu)
		{
			menu->Enter();
		}
	};
	UiManager::ShowNotice(notice);
	// Must be set before the player closes the notice. Enter then runs again, and would otherwise
	// show the same notice once more.
	PfPlayerData::SetMigrationChecked(true);
}

void MainMenuManager::ShowMigrationBlock()
{
	engine::NoticeRequest notice;
	notice.Template = "Migration_Block_Popup";
	notice.Title = GetText("Migration_Title1");
	notice.Message = GetText("Migration_Status1", PfAuthentication::GenerateMigrationCode(PfPlayerData::PlayerId),
	                         Dates::LongDate(PfPlayerData::MigrationStatus->Date), MigrationStoreLink());
	UiManager::ShowNotice(notice);
	// The notice has neither a button nor an OnHidden action here, and Enter has returned, so
	// nothing in the menu opens behind it.
	UiManager::DisableClicks();
}

engine::Task MainMenuManager::WaitAndSendLoginData()
{
	while (true)
	{
		// The wait comes first, so a stay of less than three minutes adds no record.
		co_await engine::Seconds(SECONDS_BETWEEN_LOGIN_RECORDS);
		PfAuthentication::SaveNewLoginData(true);
	}
}

engine::Task MainMenuManager::RefreshAtMidnight()
{
	while (true)
	{
		// Without a server time the condition is false, and the loop simply keeps waiting.
		engine::Until isNextDay([] { return PfGameData::ServerTime && PfGameData::ServerTime->IsNextDay(); });
		co_await isNextDay;
		PfPlayerData::ReloadAll();
		PfPlayerData::GetCasualResetTime();
		PfPlayerData::GetLeaderboardAround(); // a season may have ended
		// IsNextDay may stay true until fresh data has arrived. Without this wait the loop would
		// send the same requests again at once.
		co_await engine::RealSeconds(SECONDS_BEFORE_NEXT_LOAD);
	}
}

void MainMenuManager::OpenStoreLink()
{
	NewMenus::Utils::OpenStoreLink();
	engine::NoticeRequest notice;
	notice.Template = "NewVersion_PopUp";
	// The button calls this method again, so each press opens the store and brings the notice
	// back.
	notice.Buttons = {{.Name = "Update - Button", .Action = &MainMenuManager::OpenStoreLink}};
	UiManager::ShowNotice(notice);
}

// --- Restart after a pause ---

void MainMenuManager::OnPause(bool inIsPaused)
{
	RestartAfterLongPause(inIsPaused, ServerTime::LocalTimeMs());
}

// A player who looks at another window is away as well, unless they are in a party: they may be passing on its number,
// their client still follows the party, and the others would lose it with them.
void MainMenuManager::NoteFocus(bool inIsFocused, std::int64_t inNow)
{
	const auto* party = PrelobbyManagerRest::Instance();
	const bool isInParty = party != nullptr && party->GetState() != PrelobbyManagerRest::State::None;
	// A loss of focus is noted even in a party; only the return is ignored. The noted time then
	// stays until the next loss overwrites it.
	if (!inIsFocused || !isInParty)
	{
		RestartAfterLongPause(!inIsFocused, inNow);
	}
}

void MainMenuManager::HandleFocused(bool inIsFocused)
{
	NoteFocus(inIsFocused, ServerTime::LocalTimeMs());
}

void MainMenuManager::RestartAfterLongPause(bool inIsPaused, std::int64_t inNow)
{
	if (inIsPaused)
	{
		_pausedTime = inNow;
		return;
	}
	// Cleared, because at the end of a match the next return may come without a pause.
	const std::int64_t since = std::exchange(_pausedTime, -1);
	// A pause of exactly 240,000 ms, four minutes, is still allowed, and 240,001 restarts. If
	// focus and pause both report the same return, the second finds -1 and stops here.
	if (since <= 0 || inNow - since <= MAX_PAUSE)
	{
		return;
	}
	if (auto* party = PrelobbyManagerRest::Instance())
	{
		party->CancelPrelobby();
	}
	MusicManager::DestroyMusicManager();
	// After the restart Enter shows the migration notice again if the status is still 0.
	PfPlayerData::SetMigrationChecked(false);
	RestarApp();
}

// --- Matches ---

std::string MainMenuManager::ChooseMatchMode()
{
	// Easy matches take precedence over the choice of ranked or casual. If the setting were 3, a
	// count of 2 would still give an easy match and a count of 3 would not.
	if (PfPlayerData::EasyQuickMatchesCount < PfGameData::GameSettings.EasyQuickMatchesCount)
	{
		return "EasyQuickMatch";
	}
	return GameMode::IsCasual() ? "CASUAL_RANDOM" : "Random";
}

void MainMenuManager::StartNewMatch()
{
	engine::Log::Information("MATCH STARTED");
	StartTask(StartNewMatchTask());
}

engine::Task MainMenuManager::StartNewMatchTask()
{
	// Not a coroutine itself, so the mode is fixed at the click and not after the wait for the
	// lobby.
	return StartNewMatchInternal(ChooseMatchMode());
}

engine::Task MainMenuManager::StartNewMatchInternal(std::string inOverrideGameMode)
{
	engine::Until hasLobby([] { return LobbyManager::Instance() != nullptr; });
	co_await hasLobby;
	// The menu may have gone during the wait, so it is looked up afresh.
	if (MainMenuManager* menu = Instance())
	{
		menu->StarScreen("None");
	}
	MusicManager::ForcePlayBattleMusic(true);
	// Set before connecting, so that the mode is in place when LobbyManager starts.
	LobbyManager::OverrideGameMode = inOverrideGameMode;
	UiManager::Hide("Loading");
	UiManager::Show("Lobby");
	LobbyManager::Instance()->HandleConnectToServer();
}

void MainMenuManager::StartTutorial()
{
	LobbyManager::OverrideGameMode = "Tutorial";
	MusicManager::StopAmbientMusic();
	// The task is kept so that ResumeMusic can stop it if the player returns within the second.
	m_EndingMusic = StartTask(DestroyMusicManager());
	GameMode::SetIsTutorial(true);
	UiManager::Show("LobbyLoading"); // doesn't exist; `LobbyManager` shows "Lobby"
	LobbyManager::Instance()->HandleConnectToServer();
}

engine::Task MainMenuManager::DestroyMusicManager()
{
	co_await engine::Seconds(1.0);
	MusicManager::DestroyMusicManager();
}

// The search for a tutorial match stops the music. Starts it again when the player is back in the menu.
void MainMenuManager::ResumeMusic()
{
	if (m_AudioTemplate && MusicManager::SelectMusicToPlay() == MusicManager::MusicType::None)
	{
		// A pending DestroyMusicManager would otherwise remove the music that the next line
		// creates.
		m_EndingMusic.Stop();
		m_AudioTemplate.Instantiate();
	}
}

void MainMenuManager::SkipTutorial()
{
	PfPlayerData::SkipTutorial();
	Metrics::TutorialStep(12, "Tutorial skipped or started");
}
