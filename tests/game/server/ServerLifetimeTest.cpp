#include "game/server/host/ServerLifetime.h"

#include "engine/core/Storage.h"
#include "engine/frame/Frame.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/defs/match/GameMode.h"

#include "tests/game/match/ServerMatch.h"
#include "tests/support/FakeBackend.h"
#include "tests/support/OwnData.h"

#include <gmock/gmock.h>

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

	// Everybody leaves, and the backend does not say who has won.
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
};

} // namespace

TEST_F(ServerLifetimeTest, WhoStaysAfterTheMatchDoesNotHoldTheServer)
{
	StartDuel();
	Run(70.0);
	EXPECT_FALSE(Application::IsQuitting()) << "they play";
	Mode().SetGameState(State::Quit);
	Run(50.0);
	EXPECT_FALSE(Application::IsQuitting()) << "they look at the results";
	Run(15.0);
	EXPECT_TRUE(Application::IsQuitting());
	EXPECT_EQ(Application::Status(), 0);
	EXPECT_EQ(ClientManager::ClientsCount(), 2);
}

TEST_F(ServerLifetimeTest, AServerWithoutPlayersLeavesAClosedMachine)
{
	const std::string file = engine::Storage::Folder() + "/closed";
	ServerLifetime::SetClosedFile(file);
	Run(20.0);
	EXPECT_FALSE(Application::IsQuitting());
	std::ofstream(file) << "";
	Run(10.0);
	EXPECT_FALSE(Application::IsQuitting()) << "somebody may be on his way";
	Run(10.0);
	EXPECT_TRUE(Application::IsQuitting());
	EXPECT_EQ(Application::Status(), 0);
}

TEST_F(ServerLifetimeTest, TheResultsAreWaitedFor)
{
	FakeBackend& backend = LeaveWithReport();
	Run(100.0);
	EXPECT_FALSE(Application::IsQuitting());
	backend.On("ExecuteCloudScript:FinishServerGame", "{}");
	Run(3.0);
	EXPECT_TRUE(Application::IsQuitting());
}

TEST_F(ServerLifetimeTest, ABackendThatNeverAnswersDoesNotHoldTheServer)
{
	LeaveWithReport();
	Run(31.0 * 60.0);
	EXPECT_TRUE(Application::IsQuitting());
}

// He lost the line, which counts as a defeat at once, and has won after all.
TEST_F(ServerLifetimeTest, AnOlderWordOfAPlayerNeverComesLast)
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

TEST_F(ServerLifetimeTest, AMatchThatTheLevelDoesNotHaveEndsTheServer)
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
