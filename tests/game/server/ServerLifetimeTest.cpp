#include "game/server/host/ServerLifetime.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/defs/match/GameMode.h"
#include "game/net/schema/ResultEvents.h"
#include "game/server/lobby/LobbyRegistration.h"

#include "tests/game/match/ServerMatch.h"
#include "tests/support/FakeBackend.h"
#include "tests/support/FakeHttpServer.h"
#include "tests/support/OwnData.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>

using engine::Application;

namespace
{

class ServerLifetimeTest : public ServerMatch
{
protected:
	void SetUp() override
	{
		ServerMatch::SetUp();
		engine::SceneObject& lifetime = engine::SceneObject::Create("Lifetime");
		lifetime.SurviveSceneLoads();
		lifetime.AddComponent<ServerLifetime>();
	}

	void RegisterLobby()
	{
		FakeBackend::Install().SetAddress(m_Matchmaking.Address());
		NMMServerSettings::SecretKey = "key";
		NMMServerSettings::TitleId = "title";
		NMMServerSettings::LobbyId = "lobby";
		engine::FindComponent<ServerLifetime>()->Holder().AddComponent<LobbyRegistration>();
	}
	std::ptrdiff_t CountUnregisters() const
	{
		const std::vector<FakeHttpServer::Request> requests = m_Matchmaking.Requests();
		return std::count_if(requests.begin(), requests.end(), [](const FakeHttpServer::Request& inRequest) {
			return inRequest.Line.starts_with("DELETE /v1/title/lobby/lobby ");
		});
	}

	// All players leave before the backend has responded to the report of the results.
	FakeBackend& LeaveWithReport()
	{
		StartDuel();
		FakeBackend& backend = FakeBackend::Install();
		NMMServerSettings::LobbyId = "lobby";
		engine::FindComponent<ServerLifetime>()->StartTask(PlayFabServerPlayerData::FinishServerGame(
		    std::make_shared<PlayFabFinishServerGameResult>(), "Robin", true, {}));
		Leave("Robin");
		Leave("Olga");
		return backend;
	}

private:
	FakeHttpServer m_Matchmaking{[](const FakeHttpServer::Request&) { return FakeHttpServer::Reply(); }};
};

} // namespace

TEST_F(ServerLifetimeTest, RemainingPlayersDoNotKeepTheServerRunningAfterTheMatch)
{
	StartDuel();
	Run(70.0);
	EXPECT_FALSE(Application::IsQuitting()) << "the match is running";
	Mode().SetGameState(State::Quit);
	Run(50.0);
	EXPECT_FALSE(Application::IsQuitting()) << "players are viewing the results";
	Run(15.0);
	EXPECT_TRUE(Application::IsQuitting());
	EXPECT_EQ(Application::Status(), 0);
	EXPECT_EQ(ClientManager::ClientsCount(), 2);
}

TEST_F(ServerLifetimeTest, EmptyServerExitsOnAClosedMachine)
{
	const std::string file = engine::Storage::Folder() + "/closed";
	ServerLifetime::SetClosedFile(file);
	Run(20.0);
	EXPECT_FALSE(Application::IsQuitting());
	std::ofstream(file) << "";
	Run(10.0);
	EXPECT_FALSE(Application::IsQuitting()) << "a player may be connecting";
	Run(10.0);
	EXPECT_TRUE(Application::IsQuitting());
	EXPECT_EQ(Application::Status(), 0);
}

// Otherwise it would refuse all updated clients for as long as it stays empty.
TEST_F(ServerLifetimeTest, EmptyServerExitsWhenANewProgramIsInstalled)
{
	namespace fs = std::filesystem;
	const fs::path program = engine::Storage::Folder() + "/heist";
	const auto install = [&](std::chrono::hours inAge) {
		fs::remove(program);
		std::ofstream(program) << "a build";
		fs::last_write_time(program, fs::file_time_type::clock::now() - inAge);
	};
	install(std::chrono::hours(2));
	ServerLifetime::SetProgram(program);
	install(std::chrono::hours(1));
	Run(100.0);
	EXPECT_FALSE(Application::IsQuitting()) << "the server wouldn't be restarted";

	ServerLifetime::SetClosedFile(program.string() + "-closed");
	ServerLifetime::SetProgram(program);
	fs::remove(program);
	Run(100.0);
	EXPECT_FALSE(Application::IsQuitting()) << "there is no new program yet";
	install(std::chrono::hours(0));
	Join("Robin", Side::SideRed);
	Run(100.0);
	EXPECT_FALSE(Application::IsQuitting()) << "a player is waiting for the match";
	Leave("Robin");
	Run(10.0);
	EXPECT_FALSE(Application::IsQuitting()) << "a player may be connecting";
	Run(10.0);
	EXPECT_TRUE(Application::IsQuitting());
	EXPECT_EQ(Application::Status(), 0);
}

namespace
{

engine::Task SendForever()
{
	while (true)
	{
		G_SafeWonEvent::Create(engine::EventTargets::AllClients);
		co_await engine::NextFrame();
	}
}

} // namespace

// An error during the shutdown would make the server count as failed.
TEST_F(ServerLifetimeTest, RunningTasksCauseNoErrorsDuringTheShutdown)
{
	engine::FindComponent<ServerLifetime>()->StartTask(SendForever());
	Run(1.0);
	EndNetwork();
	EXPECT_FALSE(engine::Network::IsRunning());
	EXPECT_EQ(engine::Log::InternalErrorCount(), 0);
}

// Otherwise players would be asked to rejoin a server that is about to end.
TEST_F(ServerLifetimeTest, DisconnectedPlayersAreNotAskedToRejoinAfterTheMatch)
{
	RegisterLobby();
	engine::Network::LoadScene("Lobby3");
	RunFrames(1.0);
	engine::Network::LoadScene("HarborBank");
	RunFrames(1.0);
	EXPECT_EQ(CountUnregisters(), 0) << "the player may rejoin";
	engine::Network::LoadScene("Lobby3");
	EXPECT_TRUE(RunFramesUntil([&] { return CountUnregisters() == 1; }, 4.0));
	EXPECT_FALSE(Application::IsQuitting()) << "the other players are being told of the rematch";
}

TEST_F(ServerLifetimeTest, LastPlayerWhoLeavesIsNotAskedToRejoin)
{
	StartDuel();
	RegisterLobby();
	Leave("Robin");
	RunFrames(1.0);
	EXPECT_EQ(CountUnregisters(), 0) << "the match goes on";
	Leave("Olga");
	EXPECT_TRUE(RunFramesUntil([&] { return CountUnregisters() == 1; }, 4.0));
}

TEST_F(ServerLifetimeTest, ServerWaitsUntilTheResultsAreReported)
{
	FakeBackend& backend = LeaveWithReport();
	Run(100.0);
	EXPECT_FALSE(Application::IsQuitting());
	backend.On("ExecuteCloudScript:FinishServerGame", "{}");
	Run(3.0);
	EXPECT_TRUE(Application::IsQuitting());
}

TEST_F(ServerLifetimeTest, UnresponsiveBackendDoesNotKeepTheServerRunning)
{
	LeaveWithReport();
	Run(31.0 * 60.0);
	EXPECT_TRUE(Application::IsQuitting());
}

// A lost connection is reported as a defeat at once, but the player's team may still win.
TEST_F(ServerLifetimeTest, OlderReportOfAPlayerNeverArrivesLast)
{
	FakeBackend& backend = FakeBackend::Install();
	NMMServerSettings::LobbyId = "lobby";
	const auto report = [](bool inIsWon) {
		ClientManager::Instance()->StartTask(PlayFabServerPlayerData::FinishServerGame(
		    std::make_shared<PlayFabFinishServerGameResult>(), "Robin", inIsWon, {}));
	};
	report(false);
	Run(5.0);
	report(true);
	const std::size_t before = backend.Requests().size();
	Run(10.0);
	backend.On("ExecuteCloudScript:FinishServerGame", "{}");
	Run(3.0);
	EXPECT_FALSE(PlayFabServerPlayerData::HasPendingReports());
	ASSERT_GT(backend.Requests().size(), before + 2);
	for (std::size_t i = before; i < backend.Requests().size(); ++i)
	{
		EXPECT_THAT(backend.Requests()[i].second.Write(), testing::HasSubstr("\"Won\":true"));
	}
}

TEST_F(ServerLifetimeTest, UnavailableGameModeEndsTheServer)
{
	ReplaceData(
	    "templates/Level/Match.xml",
	    R"(<Object name="Match"><GameManager m_GameModeBase="Regular"/><Object name="Regular"><GameModeBase/></Object></Object>)");
	GameDefs::GameMode::SetIsTutorial(true);
	Join("Robin", Side::SideRed);
	engine::Network::LoadScene("HarborBank");
	Run(0.1);
	EXPECT_TRUE(Application::IsQuitting());
	EXPECT_EQ(Application::Status(), 1);
}
