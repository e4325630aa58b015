#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/net/Network.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiNotice.h"
#include "engine/web/WebRequest.h"
#include "game/ExecutionOrder.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/account/PlayFabTitleIds.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/matchmaking/PlayFabLobby.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/WebBackend.h"
#include "game/backend/title/BuildTitle.h"
#include "game/defs/match/DeveloperMenuHolder.h"
#include "game/match/modes/GameManager.h"
#include "game/menus/developer/DeveloperMenu.h"
#include "game/menus/lobby/PrelobbyManagerRest.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/startup/GameController.h"
#include "game/net/NetworkSetUp.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/settings/options/SettingsManager.h"
#include "service/Server.h"

#include "tests/support/BackendProcess.h"
#include "tests/support/ChangedContent.h"
#include "tests/support/Processes.h"
#include "tests/support/Programs.h"
#include "tests/support/TestBackend.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <functional>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using State = PrelobbyManagerRest::State;

// Several clients run the real menus against a backend and a match server in processes of their own.

namespace
{

constexpr double SPEED = 10.0;

std::string AddressOf(int inPort)
{
	return "http://127.0.0.1:" + std::to_string(inPort);
}

// Match server process for one match. Killed with this object.
class MatchServer
{
public:
	explicit MatchServer(const std::string& inService)
	{
		const std::string program = (ProgramFolder() / "heist").string();
		m_Process = fork();
		if (m_Process == 0)
		{
			prctl(PR_SET_PDEATHSIG, SIGKILL);
			setenv("HEIST_MATCHMAKING_KEY", TestBackend::MATCHMAKING_KEY, 1);
			setenv("HEIST_TITLE_SECRET_KEY", TestBackend::TITLE_KEY, 1);
			// Not the machine's main address: replies must come from the one that the players use.
			execl(program.c_str(), program.c_str(), "--server", "--service", inService.c_str(), "--port", "0",
			      "--address", "127.0.0.2", "--speed", "10", nullptr);
			_exit(127);
		}
	}
	~MatchServer()
	{
		kill(m_Process, SIGKILL);
		waitpid(m_Process, nullptr, 0);
	}
	MatchServer(const MatchServer&) = delete;
	MatchServer& operator=(const MatchServer&) = delete;

private:
	int m_Process = 0;
};

struct Surroundings
{
	std::string Address() const { return AddressOf(Backend.Port()); }

	BackendProcess Backend{engine::Storage::Folder() + "/backend"};
	MatchServer Server{Address()};
};

bool RunUntil(const std::function<bool()>& inCondition, double inSeconds = 120.0)
{
	return RunFramesUntil(inCondition, inSeconds, SPEED);
}

// Logs in and opens the main menu. The same name is the same account.
void EnterMenu(const std::string& inName, const std::string& inService)
{
	engine::Storage::SetFolder(engine::Storage::Folder() + "/" + inName);
	SetUpNetwork();
	SetUpExecutionOrder();
	Settings::SettingsManager::Init();
	BackendService::SetCurrent(std::make_unique<WebBackend>(inService, std::string(PlayFabTitleIds::Ostrane)));
	engine::WebRequest title(BuildTitle::Question());
	ASSERT_TRUE(RunUntil([&] { return title.IsDue(); }));
	BuildTitle::Use(title.Answer());
	PfAuthentication::LoginWithDeviceId(true);
	ASSERT_TRUE(RunUntil([] { return !PfPlayerData::AccountInfo.PlayFabId.empty(); }));
	RunFrames(1.0, SPEED); // loads the player's basic data
	PfPlayerData::UpdateUserName(inName);
	PfPlayerData::TutorialPerformed();
	WritableAccount::Player.AdvisorCompleted = true;
	engine::Scenes::Load("FirstLoading");
	ASSERT_TRUE(RunUntil([] { return GameController::IsDataLoaded && MainMenuManager::Instance() != nullptr; }));
	if (LobbyManager::Instance() == nullptr)
	{
		engine::Scenes::Load("LobbyGUI", engine::SceneLoad::Additive);
	}
	RunFrames(1.0, SPEED);
}

PrelobbyManagerRest& Party()
{
	return *PrelobbyManagerRest::Instance();
}

engine::SceneObject* FindQuestion()
{
	for (const engine::UiNotice* notice : engine::FindComponents<engine::UiNotice>())
	{
		if (notice->Holder().Name() == "Rejoin_Info_Popup")
		{
			return &notice->Holder();
		}
	}
	return nullptr;
}

} // namespace

TEST(MultiClientTest, PartyMembersJoinTheSameServerAndSide)
{
	const Surroundings surroundings;
	Processes processes;
	processes.Add("leader", [&](Board& outBoard) {
		EnterMenu("Anna", surroundings.Address());
		Party().StartCasualPrelobby();
		Party().SearchLobbyIdPressed();
		ASSERT_TRUE(RunUntil([] { return Party().GetState() == State::Connected; }));
		outBoard.Write("party", Party().PrelobbyId());
		ASSERT_TRUE(RunUntil([] { return Party().Players().size() == 2; }));
		Party().BattleButtonPressed();
		ASSERT_TRUE(RunUntil([] { return engine::Network::IsConnected(); }));
		outBoard.Write("leader's lobby", PlayFabLobby::CurrentLobbyID);
		outBoard.Write("leader's side", PlayFabLobby::CurrentMatchTicket.substr(0, 1));
		RunFramesUntilWritten(outBoard, "friend's lobby", 60.0);
	});
	processes.Add("friend", [&](Board& outBoard) {
		EnterMenu("Boris", surroundings.Address());
		RunFramesUntilWritten(outBoard, "party", 60.0);
		Party().JoinSelectedId(outBoard.Read("party"));
		ASSERT_TRUE(RunUntil([] { return engine::Network::IsConnected(); }));
		outBoard.Write("friend's lobby", PlayFabLobby::CurrentLobbyID);
		outBoard.Write("friend's side", PlayFabLobby::CurrentMatchTicket.substr(0, 1));
		RunFramesUntilWritten(outBoard, "leader's lobby", 60.0);
	});
	const Board& board = processes.Run();
	EXPECT_FALSE(board.Read("leader's lobby").empty());
	EXPECT_EQ(board.Read("leader's lobby"), board.Read("friend's lobby"));
	EXPECT_EQ(board.Read("leader's side"), board.Read("friend's side"));
}

// Simulates a backend crash and the restart by the host's service manager.
TEST(MultiClientTest, BackendRestartInterruptsNeitherMenuNorMatchSearch)
{
	const auto isUndisturbed = [] {
		return engine::FindComponents<engine::UiNotice>().empty() && !engine::Scenes::IsLoaded("Initializer");
	};
	Processes processes;
	processes.AddHelper("backend", [](Board& outBoard) {
		const std::string folder = engine::Storage::Folder() + "/backend";
		BackendProcess first(folder);
		const std::string port = std::to_string(first.Port());
		outBoard.Write("port", port);
		outBoard.WaitFor("searching", 60.0);
		outBoard.WaitFor("among friends", 60.0);
		first.Kill();
		std::this_thread::sleep_for(std::chrono::seconds(2));
		const BackendProcess second(folder, {"--port", port});
		const MatchServer server(AddressOf(second.Port()));
		outBoard.Write("back", "");
		outBoard.WaitFor("found", 60.0);
		outBoard.WaitFor("undisturbed", 60.0);
	});
	processes.Add("player", [&](Board& outBoard) {
		EnterMenu("Anna", AddressOf(std::stoi(outBoard.WaitFor("port"))));
		Party().StartCasualPrelobby();
		Party().BattleButtonPressed();
		RunFrames(10.0, SPEED);
		outBoard.Write("searching", "");
		EXPECT_TRUE(RunUntil([] { return engine::Network::IsConnected(); }, 600.0));
		EXPECT_TRUE(isUndisturbed());
		outBoard.Write("found", "");
	});
	processes.Add("friend", [&](Board& outBoard) {
		EnterMenu("Boris", AddressOf(std::stoi(outBoard.WaitFor("port"))));
		MainMenuManager::Instance()->OnGameEvent("ShowFriends");
		outBoard.Write("among friends", "");
		RunFramesUntilWritten(outBoard, "back", 60.0);
		RunFrames(20.0, SPEED);
		EXPECT_TRUE(isUndisturbed());
		outBoard.Write("undisturbed", "");
	});
	processes.Run();
}

// Backend configured as docs/developing.md describes for the developer menu, and docs/hosting.md for test builds.
TEST(MultiClientTest, BuildRedirectedToAnotherTitleFindsItsServers)
{
	Processes processes;
	processes.AddHelper("backend", [](Board& outBoard) {
		ChangedContent content;
		content.Replace("Rules.json", R"("104": "ostrane")", R"("104": "ostrane-dev")");
		service::ServerSettings settings;
		settings.DataFolder = content.Folder();
		settings.Folder = engine::Storage::Folder() + "/backend";
		settings.MatchmakingKey = TestBackend::MATCHMAKING_KEY;
		settings.TitleKey = TestBackend::TITLE_KEY;
		service::RunBackend(
		    settings, [&] { return outBoard.Has("over"); }, [&](int inPort) { outBoard.Write("port", inPort); });
	});
	processes.Add("player", [](Board& outBoard) {
		const std::string service = AddressOf(std::stoi(outBoard.WaitFor("port")));
		const MatchServer server(service);
		EnterMenu("Anna", service);
		EXPECT_EQ(BackendService::Current().TitleId(), "ostrane-dev");
		DeveloperMenuHolder::Instance().LevelName = "Meridian Bank";
		engine::Scenes::Load("DeveloperMenu", engine::SceneLoad::Additive);
		ASSERT_TRUE(RunUntil([] { return engine::FindComponent<DeveloperMenu>() != nullptr; }));
		RunFrames(0.5, SPEED);
		engine::FindComponent<DeveloperMenu>()->ButtonLaunchOnClick();
		EXPECT_TRUE(RunUntil([] { return engine::Scenes::IsLoaded("MeridianBank"); }));
		outBoard.Write("over", "");
	});
	processes.Run();
}

TEST(MultiClientTest, RestartedClientCanRejoinItsMatch)
{
	const Surroundings surroundings;
	Processes processes;
	processes.Add("player", [&](Board& outBoard) {
		EnterMenu("Anna", surroundings.Address());
		Party().StartCasualPrelobby();
		Party().BattleButtonPressed();
		ASSERT_TRUE(RunUntil([] { return GameManager::CurrentGameMode() != nullptr; }));
		RunFrames(10.0, SPEED);
		outBoard.Write("lobby", PlayFabLobby::CurrentLobbyID);
	});
	processes.Add("the same again", [&](Board& outBoard) {
		outBoard.WaitFor("lobby", 120.0);
		EnterMenu("Anna", surroundings.Address());
		ASSERT_TRUE(RunUntil(&FindQuestion));
		MainMenuManager::Instance()->StarScreen("ShopMain");
		RunFrames(1.0, SPEED);
		engine::SceneObject* question = FindQuestion();
		ASSERT_NE(question, nullptr) << "the question stays on every screen";
		question->Find("Panel/Buttons/Rejoin - Button")->GetComponent<engine::Button>()->Click();
		ASSERT_TRUE(RunUntil([] { return GameManager::CurrentGameMode() != nullptr; }));
		EXPECT_EQ(PlayFabLobby::CurrentLobbyID, outBoard.Read("lobby"));
	});
	processes.Run();
}
