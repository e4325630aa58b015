#include "game/server/lobby/LobbyManager.h"

#include "engine/core/Application.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/core/messages/Messenger.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/fx/audio/MusicManager.h"
#include "game/hud/markers/HintSystemManager.h"
#include "game/menus/lobby/LobbyGUIUpdater.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shell/MenuLoadingManager.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/lobby/NetClientOperations.h"

using engine::Log;
using engine::UiManager;
using HintSystem::HintSystemManager;
using TextLocalization::TextBase;

namespace
{

const engine::Registration<LobbyManager> LOBBY_MANAGER_REGISTRATION("LobbyManager");

constexpr double RETURN_AFTER_ERROR = 15.0; // seconds

PlayFabLobby::Result NewResult()
{
	return std::make_shared<ConnectToGameResult>();
}

} // namespace

void LobbyManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Menu", &LobbyManager::m_Menu);
	outType.Field("m_LobbyGUIUpdater", &LobbyManager::m_LobbyGUIUpdater);
}

void LobbyManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	if (m_LobbyGUIUpdater)
	{
		m_LobbyGUIUpdater->OnLeave.Add(this, &LobbyManager::HandleLeave);
	}
	if (NetworkingUtilities::IsServer() && m_Menu)
	{
		m_Menu->SetActive(false);
	}
}

void LobbyManager::HandleStarted()
{
	if (!NetworkingUtilities::IsServer())
	{
		StartTask(HideScreens());
	}
}

engine::Task LobbyManager::HideScreens()
{
	co_await engine::NextFrame();
	co_await engine::NextFrame();
	// A rematch starts in the lobby's first frame, and needs these screens.
	if (m_ConnectTaskID != 0)
	{
		co_return;
	}
	UiManager::Hide("Lobby", true);
	UiManager::Hide("WaitingForPlayers", true);
	UiManager::Hide("LookForPlayers", true);
}

// --- Three ways into a match ---

int LobbyManager::BeginAttempt()
{
	NextGameHandler::IsRejoinedMatch = false;
	++m_TaskID;
	return ++m_ConnectTaskID;
}

void LobbyManager::HandleConnectToServer()
{
	const int attempt = BeginAttempt();
	StartTask(FindMatch(attempt));
	StartTask(CountElapsedTime(attempt));
}

void LobbyManager::HandleConnectToServerRematch()
{
	const int attempt = BeginAttempt();
	StartTask(JoinRematch(attempt));
	StartTask(CountElapsedTime(attempt));
}

void LobbyManager::ConnectToGroupMatchmakingGame(std::string inIPv4, std::string inIPv6, std::string inPort,
                                                 std::string inLobbyId, std::string inTicket)
{
	StartTask(JoinParty(BeginAttempt(), std::move(inIPv4), std::move(inIPv6), std::move(inPort), std::move(inLobbyId),
	                    std::move(inTicket)));
}

engine::Task LobbyManager::FindMatch(int inAttempt)
{
	ClearData();
	co_await NetClientOperations::Shutdown();
	if (inAttempt != m_ConnectTaskID)
	{
		co_return;
	}
	// A party's leader keeps seeing the party until a match is found.
	const bool isPartyLeader = PlayFabLobby::IsGroupToMatchmakeSet();
	if (!isPartyLeader)
	{
		co_await ShowLoading(inAttempt);
		if (inAttempt != m_ConnectTaskID)
		{
			co_return;
		}
	}
	const Result result = NewResult();
	engine::Task search = PlayFabLobby::QuickJoinMatch2(result, OverrideGameMode.empty() ? "TEST" : OverrideGameMode);
	co_await std::move(search);
	if (inAttempt != m_ConnectTaskID)
	{
		co_return;
	}
	if (!result->m_IsSuccessful)
	{
		ReportSearchFailure(*result);
		co_return;
	}
	if (isPartyLeader)
	{
		co_await ShowLoading(inAttempt);
	}
	co_await Connect(inAttempt, result);
}

engine::Task LobbyManager::JoinParty(int inAttempt, std::string inIPv4, std::string inIPv6, std::string inPort,
                                     std::string inLobbyId, std::string inTicket)
{
	ClearData();
	co_await NetClientOperations::Shutdown();
	if (inAttempt != m_ConnectTaskID)
	{
		co_return;
	}
	// Without a valid port, connecting fails and the player is told.
	int port = 0;
	const bool hasPort = DataParsing::ParseInt(inPort, port) && port > 0 && port <= 0xFFFF;
	PlayFabLobby::SetServerSettings(std::move(inIPv4), std::move(inIPv6), hasPort ? std::optional(port) : std::nullopt,
	                                std::move(inLobbyId), std::move(inTicket));
	co_await ShowLoading(inAttempt);
	co_await PlayFabLobby::LearnModeOfMatch();
	if (inAttempt != m_ConnectTaskID)
	{
		co_return;
	}
	co_await Connect(inAttempt, NewResult());
}

engine::Task LobbyManager::JoinRematch(int inAttempt)
{
	ClearData();
	// The last match can't be rejoined, and the next one is not found yet.
	engine::Preferences::SetText("lobbyId", "");
	Log::Warning("HandleConnectToServerRematch started...");
	co_await NetClientOperations::Shutdown();
	if (inAttempt != m_ConnectTaskID)
	{
		co_return;
	}
	UiManager::Hide("Loading");
	UiManager::Show("Lobby");
	LobbyGUIUpdater::ShowWaitForConnectionGUI();
	StartShowingHints();
	const Result result = NewResult();
	co_await PlayFabLobby::FollowRematch(result);
	if (inAttempt != m_ConnectTaskID)
	{
		co_return;
	}
	if (!result->m_IsSuccessful)
	{
		ReportSearchFailure(*result);
		co_return;
	}
	co_await Connect(inAttempt, result);
}

engine::Task LobbyManager::CountElapsedTime(int inAttempt)
{
	const double start = engine::Time::Now();
	PlayFabLobby::m_Beg = start;
	co_await engine::NextFrame();
	while (inAttempt == m_ConnectTaskID)
	{
		if (m_LobbyGUIUpdater)
		{
			m_LobbyGUIUpdater->UpdateElapsedTime(static_cast<float>(engine::Time::Now() - start));
		}
		co_await engine::NextFrame();
	}
}

engine::Task LobbyManager::ShowLoading(int inAttempt)
{
	if (MainMenuManager* menu = MainMenuManager::Instance())
	{
		menu->StarScreen("None");
	}
	co_await engine::Seconds(0.5);
	if (inAttempt == m_ConnectTaskID)
	{
		UiManager::Show("LobbyLoading"); // no scene has it; "Lobby" shows the loading itself
		UiManager::Show("Lobby");
		LobbyGUIUpdater::ShowWaitForConnectionGUI();
		StartShowingHints();
	}
}

engine::Task LobbyManager::Connect(int inAttempt, Result inResult)
{
	if (inAttempt != m_ConnectTaskID)
	{
		co_return;
	}
	co_await PlayFabLobby::ConnectToServer(inResult);
	if (inAttempt != m_ConnectTaskID)
	{
		co_return;
	}
	if (inResult->m_IsSuccessful)
	{
		PlayFabLobby::UpdateMetrics(true);
	}
	else
	{
		ReportFailure(*inResult);
	}
}

// --- Errors ---

void LobbyManager::ReportFailure(const ConnectToGameResult& inResult)
{
	HandleError(inResult.m_ErrorMessage);
	PlayFabLobby::UpdateMetrics(false);
}

void LobbyManager::ReportSearchFailure(const ConnectToGameResult& inResult)
{
	if (inResult.m_IsGivenUp || engine::Application::IsQuitting())
	{
		return;
	}
	if (inResult.m_ErrorMessage.empty())
	{
		ReportFailure(inResult);
	}
	else
	{
		TellNoMatch();
	}
}

void LobbyManager::HandleError(const std::string& inErrorMessage)
{
	Log::Error("Failed to join a game! " + OverrideGameMode + "\n\n" + inErrorMessage);
	ReturnToMenu(GlobalStrings::ErrorSyncTitle, TextBase::GetRaw("Error_Failed_To_Join").value_or(""));
}

void LobbyManager::TellNoMatch()
{
	Log::Warning("No match found for this player: " + OverrideGameMode);
	ReturnToMenu("Error_No_Match_Title", PlayFabLobby::NoMatchText());
	PlayFabLobby::UpdateMetrics(false);
}

void LobbyManager::ReturnToMenu(const std::string& inTitle, const std::string& inMessage)
{
	PlayFabLobby::OnSearchFailed();
	++m_ConnectionErrorCount;
	++m_ConnectTaskID;
	const int task = ++m_TaskID;
	StartTask(ReturnAfterError(task));
	LoadingScreen::ActivateCamera();
	engine::NoticeRequest notice;
	notice.Template = "Error Notification";
	notice.Title = TextBase::GetRaw(inTitle).value_or("");
	notice.Message = inMessage;
	notice.OnHidden = [manager = engine::Ref<LobbyManager>(this), task] {
		if (manager && manager->m_TaskID == task)
		{
			manager->OnPopUpResult();
		}
	};
	UiManager::ShowNotice(notice);
}

engine::Task LobbyManager::ReturnAfterError(int inTask)
{
	co_await engine::Seconds(RETURN_AFTER_ERROR);
	if (inTask == m_TaskID)
	{
		OnPopUpResult();
	}
}

void LobbyManager::HandleLeave()
{
	// The match has begun in this frame. Disconnecting now would leave the player without a menu.
	if (Holder().IsDestroyed())
	{
		return;
	}
	// Do not offer the player to rejoin the match that they have just left.
	engine::Preferences::SetText("lobbyId", "");
	MusicManager::StopBattleMusic();
	StartTask(SwitchToMainMenu());
}

void LobbyManager::OnPopUpResult()
{
	++m_TaskID;
	StartTask(SwitchToMainMenu());
}

engine::Task LobbyManager::SwitchToMainMenu()
{
	if (HintSystemManager* hints = HintSystemManager::Instance())
	{
		hints->StopShowingHints();
	}
	// After a search without a match, the main menu is already open behind the message. Opening it again would close
	// the screen that the player opens meanwhile.
	const MainMenuManager* background = MainMenuManager::Instance();
	const bool isInMenu = background != nullptr && background->IsScreenOpen("MainMenu");
	Messenger<>::Broadcast(Messages::MatchmakerFailedExit);
	++m_ConnectTaskID;
	PlayFabLobby::StopSearching();
	UiManager::Hide("Lobby");
	if (LoadingScreen* loading = LoadingScreen::Instance(); loading != nullptr && background == nullptr)
	{
		// Otherwise only the sky would be visible until the menu is loaded.
		loading->SceneLoadLocalBegin(NetScenes::SecondLoading);
		loading->ShowMenuProgress();
	}
	StartTask(NetClientOperations::Shutdown());
	co_await engine::Seconds(0.5);
	MusicManager::StopBattleMusic();
	MainMenuManager* menu = MainMenuManager::Instance();
	if (menu == nullptr)
	{
		engine::Scenes::Load(NetScenes::SecondLoading);
	}
	else if (!isInMenu)
	{
		menu->StarScreen(PfPlayerData::TutorialPlayed ? "MainMenu" : "WelcomeScreen");
	}
}

// --- The screen ---

void LobbyManager::ClearData()
{
	if (m_LobbyGUIUpdater)
	{
		m_LobbyGUIUpdater->ClearData();
	}
}

void LobbyManager::ActivateEventSystem()
{
	if (m_LobbyGUIUpdater)
	{
		m_LobbyGUIUpdater->ActivateEventSystem();
	}
}

engine::Task LobbyManager::ActivateEventSystemDelayed()
{
	co_await engine::Seconds(1.0);
	ActivateEventSystem();
}

engine::Task LobbyManager::ShowHints()
{
	if (GameDefs::GameMode::IsTutorial() || !engine::Scenes::HasFile(NetScenes::Hints))
	{
		co_return;
	}
	if (HintSystemManager::Instance() == nullptr)
	{
		MenuLoadingManager::LoadLevelIfNotLoaded(NetScenes::Hints, true);
	}
	const int attempt = m_ConnectTaskID;
	while (IsEnabled() && HintSystemManager::Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
	// The player may have cancelled while the hints were loading.
	if (IsEnabled() && attempt == m_ConnectTaskID)
	{
		HintSystemManager::Instance()->StartShowingHints();
	}
}
