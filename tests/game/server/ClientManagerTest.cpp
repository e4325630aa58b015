#include "game/server/roster/ClientManager.h"

#include "engine/core/SceneObject.h"
#include "engine/net/Connection.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/match/NetHashLoader.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/feed/MessageManager.h"

#include "tests/support/GameServer.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

using GameServer::TokenOf;
using GameServer::Visitor;
using MultiplayerDefs::Side;
using ::testing::Contains;
using ::testing::HasSubstr;
using ::testing::Not;

namespace
{

constexpr const char* UNABLE = "refused Error_Disconnected_Unable_To_Connect";

// Runs the server until another process writes "done".
void Serve(
    Board& outBoard, const std::function<void()>& inEachFrame = [] {})
{
	GameServer::Start(outBoard);
	EXPECT_TRUE(RunFramesUntil(
	    [&] {
		    inEachFrame();
		    if (ClientManager::ClientsCount() != outBoard.ReadNumber("clients"))
		    {
			    outBoard.Write("clients", ClientManager::ClientsCount());
		    }
		    return outBoard.Has("done");
	    },
	    200.0));
}

std::string TryToJoin(const Board& inBoard, const NetConnectToken& inToken)
{
	Visitor& visitor = Visitor::Join(inBoard, inToken);
	const std::string outcome = visitor.Outcome();
	visitor.Leave();
	return outcome;
}

ClientHolder& AddClient(const std::string& inName, Side inSide, int inRank, int inVictories)
{
	// A connection without a network behind it.
	static std::vector<std::unique_ptr<engine::Connection>> connections;
	const auto id = static_cast<std::uint32_t>(connections.size() + 1);
	connections.push_back(std::make_unique<engine::Connection>(id, engine::EndPoint(),
	                                                           std::make_shared<NetConnectToken>(TokenOf(inName))));
	ClientManager::Instance()->Connected(*connections.back());
	ClientHolder& client = *ClientManager::GetClient(inName);
	if (inSide != Side::NoSide)
	{
		client.m_PlayerData = std::make_shared<PlayerDataHolder>();
		client.m_PlayerData->ActualSide = inSide;
		client.m_PlayerData->RankID = inRank;
		client.m_PlayerData->AccumulatedVictories = inVictories;
	}
	return client;
}

} // namespace

TEST(ClientManagerTest, OnlyClientsOfTheSameBuildJoin)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		NetConnectToken::SetDeveloperValue("secret of this server");
		const LogLines log;
		Serve(outBoard);
		EXPECT_THAT(log.All(), Not(Contains(HasSubstr("secret"))));
	});
	processes.Add("client", [](Board& outBoard) {
		constexpr const char* UPDATE = "dropped Error_Disconnected_Update_Your_Game";
		const std::pair<std::string, std::string> cases[] = {{NetHashLoader::LoadHashFromResource(), "connected"},
		                                                     {"secret of this server", "connected"},
		                                                     {"secret of another server", UPDATE},
		                                                     {"", UPDATE}};
		for (const auto& [hash, outcome] : cases)
		{
			EXPECT_EQ(TryToJoin(outBoard, {"player", "player", hash}), outcome) << hash;
		}
		Visitor& stranger = Visitor::Join(outBoard, std::make_shared<NetDisconnectToken>("no connect token"));
		EXPECT_EQ(stranger.Outcome(), UPDATE);
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(ClientManagerTest, ConnectedPlayersIdCannotBeTaken)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) { Serve(outBoard); });
	processes.Add("owner", [](Board& outBoard) {
		EXPECT_EQ(Visitor::Join(outBoard, TokenOf("Anna")).Outcome(), "connected");
		outBoard.Write("Anna is there", "");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("line breaks"); }, 30.0));
		// Runs no more frames, like a phone that has lost its network.
		outBoard.WaitFor("done");
	});
	processes.Add("other", [](Board& outBoard) {
		outBoard.WaitFor("Anna is there");
		EXPECT_EQ(TryToJoin(outBoard, TokenOf("Anna")), UNABLE);
		EXPECT_EQ(outBoard.ReadNumber("clients"), 1);
		outBoard.Write("line breaks", "");
		RunFrames(4.0);
		EXPECT_EQ(Visitor::Join(outBoard, TokenOf("Anna")).Outcome(), "connected");
		EXPECT_EQ(outBoard.ReadNumber("clients"), 1);
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(ClientManagerTest, ServerHasEightSlotsAndEmptyIdsAreNotUnique)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) { Serve(outBoard); });
	for (int i = 0; i < 8; ++i)
	{
		processes.Add("client" + std::to_string(i), [](Board& outBoard) {
			EXPECT_EQ(Visitor::Join(outBoard, TokenOf("")).Outcome(), "connected");
			EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 30.0));
		});
	}
	processes.Add("ninth", [](Board& outBoard) {
		RunFramesUntil([&] { return outBoard.ReadNumber("clients") == 8; }, 30.0);
		EXPECT_EQ(TryToJoin(outBoard, TokenOf("late")), UNABLE);
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(ClientManagerTest, LockedMatchAdmitsOnlyItsFormerPlayers)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		std::shared_ptr<PlayerDataHolder> data;
		Serve(outBoard, [&] {
			ClientHolder* client = ClientManager::GetClient("Anna");
			if (client != nullptr && data == nullptr)
			{
				data = client->m_PlayerData = std::make_shared<PlayerDataHolder>();
				client->m_PlayerIconID = 99;
				ClientManager::SetIsMatchLocked(true);
			}
			else if (client != nullptr && client->m_Rejoined)
			{
				EXPECT_EQ(client->m_PlayerData, data);
				EXPECT_EQ(client->m_PlayerIconID, 99);
				EXPECT_THAT(ClientManager::Instance()->GetAllDisconnectedClients(), testing::IsEmpty());
				outBoard.Write("Anna has her data", "");
			}
		});
	});
	processes.Add("client", [](Board& outBoard) {
		EXPECT_EQ(TryToJoin(outBoard, TokenOf("Anna")), "connected");
		EXPECT_EQ(TryToJoin(outBoard, TokenOf("Boris")), "refused Error_Disconnected_Match_Ended");
		EXPECT_EQ(TryToJoin(outBoard, TokenOf("")), "refused Error_Disconnected_Match_Ended");
		EXPECT_EQ(TryToJoin(outBoard, TokenOf("Anna")), "connected");
		EXPECT_TRUE(outBoard.Has("Anna has her data"));
		outBoard.Write("done", "");
	});
	processes.Run();
}

TEST(ClientManagerTest, ReportsSidesLevelsAndVictoriesOfItsPlayers)
{
	engine::SceneObject::Create("Server").AddComponent<ClientManager>();
	AddClient("red", Side::SideRed, 3, -2);
	AddClient("blue", Side::SideBlue, 6, 1);
	AddClient("new", Side::NoSide, 0, 0);
	ClientHolder& last = AddClient("red2", Side::SideRed, 4, 4);

	EXPECT_EQ(ClientManager::CountClients(Side::SideRed), 2);
	EXPECT_EQ(ClientManager::GetSideIndex(&last), 1);
	EXPECT_EQ(ClientManager::GetSideIndex(ClientManager::GetClient("new")), -1);
	EXPECT_EQ(ClientManager::ReferenceLevel(), 4);
	EXPECT_EQ(ClientManager::GetAccumulatedVictories(Side::SideRed), 2);
	GameDefs::GameMode::SetIsCasual(true);
	EXPECT_EQ(ClientManager::ReferenceLevel(), 1);

	// Player names must not inject rich text tags.
	last.m_PlayerName = "<color=#fff>";
	EXPECT_EQ(ClientManager::GetClientName(&last, true), "<color=#c82a3a>\u2039color=#fff></color>");
	EXPECT_EQ(ClientManager::GetClientName(nullptr, true), "unknown client");
}

// Without accounts, clients can join under ever new names.
TEST(ClientManagerTest, ManyVisitorsFillNeitherTheMemoryNorTheLog)
{
	const LogLines log;
	auto& roster = engine::SceneObject::Create("Server").AddComponent<ClientManager>();
	for (int i = 0; i < 200; ++i)
	{
		roster.Disconnected(*AddClient("visitor" + std::to_string(i), Side::SideRed, 1, 1).m_Connection);
	}
	const std::vector<ClientHolder*> left = roster.GetAllDisconnectedClients();
	EXPECT_LE(left.size(), 40u);
	EXPECT_EQ(left.back()->m_PlayFabID, "visitor199");
	EXPECT_LT(log.All().size(), 600u) << "the log stays small, too";
}

TEST(ClientManagerTest, PlayersCannotUseTheNameThatMarksSuicides)
{
	engine::Connection connection(1, {}, std::make_shared<NetConnectToken>("id", MessageManager::YOURSELF, "hash"));
	EXPECT_NE(ClientHolder(connection).m_PlayerName, MessageManager::YOURSELF);
}

TEST(ClientManagerTest, TokenValuesAreClamped)
{
	const struct
	{
		int Rank;
		int Icon;
		const char* Ticket;
		int ExpectedRank;
		MatchmakingSide Side;
	} cases[] = {
	    {7, 5, "A-17", 7, MatchmakingSide::SideA},
	    {2'000'000'000, 30'000, "B-", 31, MatchmakingSide::SideB},
	    {-5, 0, "a-17", 0, MatchmakingSide::SideUnknown},
	};
	for (const auto& [rank, icon, ticket, expectedRank, side] : cases)
	{
		engine::Connection connection(1, {},
		                              std::make_shared<NetConnectToken>("id", "name", rank, 1, icon, ticket, "hash"));
		const ClientHolder client(connection);
		EXPECT_EQ(client.m_RankId, expectedRank);
		EXPECT_EQ(client.m_MatchmakingSide, side);
		EXPECT_TRUE(client.m_PlayerIconID >= 1 && client.m_PlayerIconID <= 127);
	}
}
