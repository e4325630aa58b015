#include "game/server/roster/NMMJoinHandler.h"

#include "engine/core/SceneObject.h"
#include "engine/net/Connection.h"
#include "game/backend/matchmaking/NMMServerRequestDispatcher.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MapNames.h"
#include "game/server/roster/ClientManager.h"

#include <gtest/gtest.h>

using GameDefs::GameMode;
using Type = GameMode::GameModeType;

class NMMJoinHandlerTest : public testing::Test
{
protected:
	void SetUp() override { engine::SceneObject::Create("Server").AddComponent<ClientManager>(); }
};

TEST_F(NMMJoinHandlerTest, EveryMatchmakingModeSelectsAMatch)
{
	const struct
	{
		const char* Name;
		const char* Map;
		Type Mode;
		bool IsEasy;
	} cases[] = {
	    {"TEST", "HarborBank", Type::Regular, false},         {"MRB", "MeridianBank", Type::Regular, false},
	    {"SML", "StripMall", Type::Regular, false},           {"GMV", "GemVault", Type::Horde, false},
	    {"EasyQuickMatch", "HarborBank", Type::Casual, true}, {"STRESS_TEST", "HarborBank", Type::Regular, false},
	    {"Tutorial", "HarborBank", Type::Tutorial, false},
	};
	for (const auto& [name, map, mode, isEasy] : cases)
	{
		GameMode::SetModeType(Type::Regular);
		GameMode::SetIsEasyCasual(false);
		EXPECT_TRUE(NMMJoinHandler::SetUpGameMode(name, 0, 0, false));
		EXPECT_EQ(GameMode::LevelToLoad(), map);
		EXPECT_EQ(GameMode::ModeType(), mode) << name;
		EXPECT_EQ(GameMode::IsEasyCasual(), isEasy) << name;
		EXPECT_TRUE(ClientManager::GamemodeAndMapSet());
	}
	EXPECT_FALSE(NMMJoinHandler::SetUpGameMode("gmv", 0, 0, false));
	EXPECT_FALSE(ClientManager::GamemodeAndMapSet());
	EXPECT_EQ(GameMode::LevelToLoad(), "HarborBank");
}

TEST_F(NMMJoinHandlerTest, CasualMapsRotate)
{
	GameMode::SetLevelToLoad("StripMall");
	NMMJoinHandler::SetUpGameMode("CASUAL_RANDOM", 0, 0, false);
	EXPECT_EQ(GameMode::LevelToLoad(), "StripMall") << "a chosen map isn't replaced";
	EXPECT_TRUE(GameMode::IsCasual());

	int round = 0;
	const auto expectTwice = [&](std::string_view inMap) {
		for (int time = 0; time < 2; ++time, ++round)
		{
			NMMJoinHandler::NMMSetGamemodeAndMap("CASUAL_RANDOM", round, 1);
			EXPECT_EQ(GameMode::LevelToLoad(), inMap) << round;
		}
	};
	for (const std::string_view map : GameDefs::MAP_NAMES)
	{
		expectTwice(map);
	}
	expectTwice("HarborBank");
	for (const int counter : {-7, 2'000'000'000})
	{
		NMMJoinHandler::NMMSetGamemodeAndMap("CASUAL_RANDOM", counter, 1);
		EXPECT_GE(GameMode::MapNameIndex(), 0);
	}
	NMMJoinHandler::SetUpGameMode("Random", 0, 0, false);
	EXPECT_GE(GameMode::MapNameIndex(), 0);
}

TEST_F(NMMJoinHandlerTest, ValidTicketDecidesSideAndMatch)
{
	engine::Connection connection(1, {}, nullptr);
	ClientHolder client(connection);
	NMMRedeemTicketResultHolder answer;
	answer.m_Team = "B";
	answer.m_GameMode = "CASUAL_RANDOM";
	answer.m_ExtraSet = true;
	answer.m_MapRepeatIndex = 3;
	answer.m_IsNextInLine = 1;
	NMMJoinHandler::AssignServerSettings(client, answer);
	EXPECT_EQ(client.m_MatchmakingSide, MatchmakingSide::SideB);
	EXPECT_EQ(GameMode::LevelToLoad(), "MeridianBank");
	EXPECT_EQ(ClientManager::Instance()->RedeemedClientCount, 1);
	NMMJoinHandler::NMMAssignSideFromRedeemResponse(client, "");
	EXPECT_EQ(client.m_MatchmakingSide, MatchmakingSide::SideUnknown);
}
