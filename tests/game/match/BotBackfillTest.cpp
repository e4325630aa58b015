#include "engine/core/Random.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/VaultDoor.h"

#include "tests/game/match/ServerMatch.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <array>
#include <functional>

using PlayerDefs::PlayerCharacter;

namespace
{

class BotBackfillTest : public ServerMatch
{
protected:
	static std::vector<BotHolder*> Bots() { return GameModeAIManager::Instance()->GetAllAIs(); }

	// Number of bots and of players with a character.
	static int CountOf(Side inSide)
	{
		const std::vector<ClientHolder*> clients = ClientManager::Clients();
		return GameModeAIManager::Instance()->CountAIs(inSide) +
		       static_cast<int>(std::count_if(clients.begin(), clients.end(), [&](const ClientHolder* inClient) {
			       return inClient->m_PlayerSceneObject && inClient->m_PlayerData->ActualSide == inSide;
		       }));
	}

	// Makes the player join, finish loading or leave.
	void JoinOrLeave(const std::string& inId, Side inSide)
	{
		ClientHolder* const client = ClientManager::GetClient(inId);
		if (client == nullptr)
		{
			Join(inId, inSide);
		}
		else if (client->m_PlayerSceneObject || engine::Random::Range(0, 2) == 0)
		{
			Leave(inId);
		}
		else
		{
			HasLoaded(*client);
		}
	}
};

class CrowdTest : public BotBackfillTest, public testing::WithParamInterface<int>
{
};

} // namespace

TEST_F(BotBackfillTest, BeginnersFaceWeakerBotsButHaveNoneOnTheirOwnSide)
{
	PfGameData::OnGetTitleDataSuccess({{"BotsBoost", "[[0, 2, -0.25], [3, 1000, 0.1]]"}}, false);
	Join("Anna", Side::SideRed);
	StartDuel();
	HasLoaded(Client("Anna"));
	ASSERT_TRUE(RunUntil(State::RoundOne));
	const GameModeAIManager& bots = *GameModeAIManager::Instance();
	EXPECT_EQ(bots.BoostSide(), Side::SideBlue);
	EXPECT_FLOAT_EQ(bots.BoostMultiplier(), 1.0f) << "weaker bots would play on Olga's side";
	Leave("Olga");
	ASSERT_TRUE(RunUntil(State::RoundTwo));
	EXPECT_EQ(bots.BoostSide(), Side::SideRed) << "the sides have changed";
	EXPECT_FLOAT_EQ(bots.BoostMultiplier(), 0.75f);
}

TEST_F(BotBackfillTest, RepeatedDisconnectsWhileLoadingAddNoFurtherBot)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(1.0);
	for (int i = 0; i < 3; ++i)
	{
		Leave("Robin");
		Run(1.0);
		EXPECT_EQ(CountOf(Side::SideRed), 4) << i;
		Join("Robin", Side::SideRed);
		Run(1.0);
		EXPECT_EQ(CountOf(Side::SideRed), 4) << i;
	}
	HasLoaded(Client("Robin"));
	Run(1.0);
	EXPECT_TRUE(Client("Robin").m_PlayerSceneObject);
	EXPECT_EQ(CountOf(Side::SideRed), 4);
	const std::vector<BotHolder*> bots = Bots();
	EXPECT_TRUE(std::none_of(bots.begin(), bots.end(), [](const auto* inBot) { return inBot->m_Name == "Robin"; }));
}

// The players load in another order than they have joined.
TEST_F(BotBackfillTest, BotThatStaysIsNotMarkedForRemoval)
{
	StartDuel();
	Run(1.0);
	Join("Rosa", Side::SideRed);
	Run(1.0);
	HasLoaded(Join("Rita", Side::SideRed));
	ASSERT_TRUE(RunFramesUntil([] { return Client("Rita").m_PlayerSceneObject.Get() != nullptr; }, 60.0, 1e6));
	Run(1.0);
	Leave("Rosa");
	Run(1.0);
	const std::vector<BotHolder*> bots = Bots();
	EXPECT_TRUE(std::ranges::none_of(bots, &BotHolder::m_BuildRemoved));
}

TEST_F(BotBackfillTest, LeavingPlayersAndTheMatchStartAreLogged)
{
	using testing::Contains;
	using testing::MatchesRegex;
	StartDuel();
	Run(1.0);
	const LogLines log;
	Leave("Robin"); // who has no character yet
	ASSERT_TRUE(RunUntil(State::RoundOne));
	EXPECT_THAT(log.Complaints(), Contains("OnClientLeaved"));
	EXPECT_THAT(log.All(), Contains(MatchesRegex(".* Creating replacement AI...   \\|   [0-9.]+")));
	EXPECT_THAT(log.All(), Contains(MatchesRegex("Round Two: [0-9.]+  Actual Side: SideBlue")));
	EXPECT_THAT(log.All(), Contains(testing::StartsWith("MetricsManager.MatchStart\n\tmatchId\t\t")));
}

TEST_P(CrowdTest, SidesKeepFourMembersDespiteJoinsAndLeaves)
{
	engine::Random::Seed(static_cast<std::uint64_t>(GetParam()));
	const std::array red{"Robin", "Rosa", "Rita"};
	const std::array blue{"Olga", "Otto", "Oskar"};
	StartDuel();
	for (const State round : {State::RoundOne, State::RoundTwo})
	{
		while (Mode().GameState() != round)
		{
			ASSERT_NE(Mode().GameState(), State::Quit);
			JoinOrLeave(red[static_cast<std::size_t>(engine::Random::Range(0, 3))], Side::SideRed);
			JoinOrLeave(blue[static_cast<std::size_t>(engine::Random::Range(0, 3))], Side::SideBlue);
			// One player stays, so that the match goes on.
			if (ClientManager::GetClient("Paul") == nullptr)
			{
				HasLoaded(Join("Paul", Side::SideRed));
			}
			Run(engine::Random::Range(0.1f, 6.0f));
		}
		Run(1.0);
		EXPECT_EQ(CountOf(Side::SideRed), 4) << static_cast<int>(round);
		EXPECT_EQ(CountOf(Side::SideBlue), 4) << static_cast<int>(round);
		Mode().SetSecondsLeft(1);
	}
}

INSTANTIATE_TEST_SUITE_P(SidePlaces, CrowdTest, testing::Range(0, 4));

TEST_F(BotBackfillTest, RejoiningPlayerKeepsTheirCharacterChoice)
{
	StartDuel();
	Run(1.0);
	Mode().OnCHSRequestReceived(3, *Client("Robin").m_Connection);
	Leave("Robin");
	Run(1.0);
	const std::vector<BotHolder*> bots = Bots();
	const auto own = std::find_if(bots.begin(), bots.end(), [](const auto* inBot) { return inBot->m_Name == "Robin"; });
	ASSERT_NE(own, bots.end());
	EXPECT_EQ((*own)->m_CharacterID, PlayerCharacter::Marlow) << "the replacement bot uses the first character";
	HasLoaded(Join("Robin", Side::SideRed));
	ASSERT_TRUE(RunUntil(State::RoundOne));
	EXPECT_EQ(Client("Robin").m_PlayerData->ActualPlayerCharacter, PlayerCharacter::Rigby);
}

TEST_F(BotBackfillTest, RejoiningPlayerChangesSidesIfTheirOwnIsFull)
{
	StartDuel();
	Run(1.0);
	Leave("Robin");
	for (const char* name : {"Rosa", "Rita", "Ralf", "Rolf"})
	{
		HasLoaded(Join(name, Side::SideRed));
	}
	Run(1.0);
	HasLoaded(Join("Robin", Side::SideRed));
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(1.0);
	EXPECT_EQ(Client("Robin").m_PlayerData->ActualSide, Side::SideBlue);
	EXPECT_EQ(CountOf(Side::SideRed), 4);
	EXPECT_EQ(CountOf(Side::SideBlue), 4);
}

TEST_F(BotBackfillTest, ReplacementBotTakesOverThePlayersHealth)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(1.0);
	Client("Robin").m_PlayerSceneObject->GetComponent<HumanStatus>()->SetActualHP(7.0f);
	Leave("Robin");
	Run(0.1);
	const std::vector<BotHolder*> bots = Bots();
	const auto robin = std::find_if(bots.begin(), bots.end(), [](auto* inBot) { return inBot->m_Name == "Robin"; });
	ASSERT_NE(robin, bots.end());
	EXPECT_EQ((*robin)->m_SoldierStatus->ActualHP(), 7.0f);
}

// A respawning bot is inactive for one frame.
TEST_F(BotBackfillTest, BotReplacedInTheFrameOfItsRespawnIsRemovedCompletely)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Leave("Robin");
	Run(1.0);
	const std::vector<BotHolder*> bots = Bots();
	const BotHolder& own = **std::ranges::find(bots, std::string("Robin"), &BotHolder::m_Name);
	const engine::Ref<engine::SceneObject> body = own.m_AICharacterSceneObject;
	own.m_SoldierStatus->DoDamage(5000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	ASSERT_TRUE(RunFramesUntil([&] { return !body->IsActive(); }, 30.0, 1e6));
	GameModeAIManager::Instance()->OnClientStartCreating(Join("Robin", Side::SideRed));
	Run(1.0);
	EXPECT_FALSE(body);
}

TEST_F(BotBackfillTest, BagOfALeavingPlayerReturnsToItsSafe)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(1.0);
	VaultDoor& vault = *Mode().ChosenDrills().front()->Vault();
	const int bags = vault.ContentCount();
	vault.OnTargetUsed(*Client("Robin").m_PlayerSceneObject->GetComponent<HumanGameData>());
	ASSERT_EQ(vault.ContentCount(), bags - 1);
	Leave("Robin");
	Run(0.1);
	EXPECT_EQ(vault.ContentCount(), bags);
}

TEST_F(BotBackfillTest, RejoiningPlayerSpawnsAtTheReplacementBotOnlyIfItLivesAndIsOnTheirSide)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	const auto placeOfStandIn = [this](const std::function<void(BotHolder&)>& inChange) {
		Leave("Robin");
		Run(1.0);
		const std::vector<BotHolder*> bots = Bots();
		BotHolder& own = **std::ranges::find(bots, std::string("Robin"), &BotHolder::m_Name);
		const engine::Vector3 place{35.0f, 0.0f, 62.0f};
		own.m_AICharacterSceneObject->SetPosition(place);
		inChange(own);
		Join("Robin", Side::SideRed);
		HasLoaded(Client("Robin"));
		Run(1.0);
		return engine::Distance(Client("Robin").m_PlayerSceneObject->Position(), place);
	};
	EXPECT_LT(placeOfStandIn([](BotHolder&) {}), 5.0f);
	EXPECT_GT(placeOfStandIn([](BotHolder& outBot) {
		          outBot.m_SoldierStatus->DoDamage(5000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	          }),
	          5.0f);
	EXPECT_GT(placeOfStandIn([](BotHolder& outBot) { outBot.m_Side = Side::SideBlue; }), 5.0f);
}
