#include "game/stats/results/GameReward.h"
#include "engine/core/SceneObject.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/records/MatchStatsHolderClient.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/GameServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

using engine::SceneObject;
using GameServer::Visitor;
using testing::HasSubstr;

namespace
{

constexpr const char* PLAYER = "Anna";
constexpr const char* NEWCOMER = "Boris";

// Returns all results that this client receives, in order.
std::string Listen(Board& outBoard, const std::string& inId)
{
	Visitor& visitor = Visitor::Join(outBoard, GameServer::TokenOf(inId));
	SceneObject& match = SceneObject::Create("Match");
	match.AddComponent<MatchStateHolderClientEventListener>();
	match.AddComponent<GameRewardEventListener>();
	std::string heard;
	match.AddComponent<MatchStatsHolderClient>().OnClientMatchStatsChanged.Add(
	    [&](const MatchStatsHolderClient::TeamStats& inTeams, const ClientIndividualStatsHolder& inPlayer, float) {
		    heard += std::to_string(inTeams.at(0).TotalScore()) + " points, " + std::to_string(inPlayer.m_BulletsHit) +
		             " hit, " + (MatchStatsHolderClient::DidThisClientWinTotal() ? "ahead. " : "behind. ");
	    });
	match.AddComponent<GameReward>().OnRewardReceived.Add([&](bool inIsWon, int inSafeId, int inRankPoints) {
		heard += (inIsWon ? "Won, safe " : "Lost, safe ") + std::to_string(inSafeId) + ", rank points " +
		         std::to_string(inRankPoints) + ". ";
	});
	EXPECT_EQ(visitor.Outcome(), "connected");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 20.0));
	RunFrames(0.5);
	return heard;
}

// inIsLate: the player is disconnected when the results are sent.
void ServeMatch(Board& outBoard, bool inIsLate = false, double inSeconds = 0.5)
{
	GameServer::Start(outBoard);
	SceneObject& match = SceneObject::Create("Match");
	auto& book = match.AddComponent<MatchStatsHolder>();
	auto& reward = match.AddComponent<GameReward>();
	ASSERT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 2; }, 20.0));
	ClientHolder& player = *ClientManager::GetClient(PLAYER);
	player.m_PlayerData = std::make_shared<PlayerDataHolder>();
	player.m_PlayerData->Team = MultiplayerDefs::Team::Team1;
	player.m_PlayerData->ActualSide = MultiplayerDefs::Side::SideBlue;
	ClientManager::Instance()->OnClientCreated(player);
	book.StartNewRound();
	book.UpdateTeamCounters(PLAYER, ScoreDefs::EventType::Kill);
	book.UpdatePlayerCounters(PLAYER, ScoreDefs::EventType::BulletHit);
	const std::shared_ptr<PlayerDataHolder> data = player.m_PlayerData;
	player.m_PlayerData = inIsLate ? nullptr : data;
	book.SendStatisticToClients(180.0f);
	reward.SendRewardsToClients();
	if (inIsLate)
	{
		player.m_PlayerData = data;
		GameDefs::GameMode::SwitchSides(); // for the next match
		book.SendStatisticToClient(player, 180.0f);
		reward.SendRewardToLateClient(player);
	}
	RunFrames(inSeconds);
	outBoard.Write("done", "");
	RunFrames(1.0);
}

void RunMatch(const std::function<void(Board&)>& inServer, const std::string& inHeard)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", inServer);
	processes.Add("player", [&](Board& outBoard) { EXPECT_EQ(Listen(outBoard, PLAYER), inHeard); });
	// A client that is still joining receives no results.
	processes.Add("newcomer", [](Board& outBoard) { EXPECT_EQ(Listen(outBoard, NEWCOMER), ""); });
	processes.Run();
}

} // namespace

TEST(GameRewardTest, UnresponsiveBackendDelaysNoPlayerAndGetsTheReportLater)
{
	const auto serve = [](Board& outBoard) {
		NMMServerSettings::LobbyId = "lobby";
		FakeBackend& backend = FakeBackend::Install();
		backend.On("ExecuteCloudScript:FinishServerGame", R"({"SafeId": 2, "RankPoints": 40})");
		backend.SetHeld(true);
		ServeMatch(outBoard, false, 7.0);
		EXPECT_TRUE(PlayFabServerPlayerData::HasPendingReports());
		GameReward::Instance()->Holder().Destroy(); // with the match's scene
		RunFrames(0.2);
		backend.SetHeld(false);
		RunFrames(0.2);
		EXPECT_FALSE(PlayFabServerPlayerData::HasPendingReports());
	};
	RunMatch(serve, "10 points, 1 hit, ahead. Won, safe -1, rank points -1. ");
}

// Rank points of 0 would read as if the player had lost all of them.
TEST(GameRewardTest, WithoutABackendPlayersGetTheWinnerButNoRankPoints)
{
	RunMatch([](Board& outBoard) { ServeMatch(outBoard); }, "10 points, 1 hit, ahead. Won, safe -1, rank points -1. ");
}

TEST(GameRewardTest, PlayersWhoRejoinAfterTheEndGetTheSameResults)
{
	RunMatch([](Board& outBoard) { ServeMatch(outBoard, true); },
	         "10 points, 1 hit, ahead. Won, safe -1, rank points -1. ");
}

TEST(GameRewardTest, BackendDecidesTheRewardsFromTheServersReport)
{
	const auto serve = [](Board& outBoard) {
		NMMServerSettings::LobbyId = "lobby";
		FakeBackend& backend = FakeBackend::Install();
		backend.On("ExecuteCloudScript:FinishServerGame", R"({"SafeId": 2, "RankPoints": 40})");
		ServeMatch(outBoard);
		ASSERT_EQ(backend.CountOf("ExecuteCloudScript:FinishServerGame"), 1);
		const std::string report = backend.Requests()[0].second.Write();
		EXPECT_THAT(report, HasSubstr(R"("PlayerId":"Anna","LobbyId":"lobby","Won":true)"));
		EXPECT_THAT(report, HasSubstr(R"("BulletsHit":1)"));
	};
	RunMatch(serve, "10 points, 1 hit, ahead. Won, safe 2, rank points 40. ");
}
