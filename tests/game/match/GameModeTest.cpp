#include "game/defs/match/GameMode.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/tutorial/SafesPolicyTutorial.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/host/NetGameStateEventListener.h"
#include "game/stats/analytics/ClientLeaveWatcher.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/results/GameReward.h"
#include "game/stats/results/StatsSender.h"

#include "tests/game/match/GameModeTest.h"
#include "tests/game/match/ServerMatch.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>

#include <cmath>

using DrillState = Drill::DrillState;
using PlayerDefs::PlayerCharacter;
using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::Pair;

// --- The clock ---

TEST_F(GameModeTest, PhasesLastOneSecondLongerThanConfigured)
{
	StartDuel();
	// Drilling bots would prolong the rounds.
	ASSERT_TRUE(RunUntil(State::RoundOne));
	GameModeAIManager::Instance()->CleanUpAIs();
	ASSERT_TRUE(RunUntil(State::RoundTwo));
	GameModeAIManager::Instance()->CleanUpAIs();
	ASSERT_TRUE(RunUntil(State::Quit));
	std::vector<std::pair<State, int>> phases;
	for (std::size_t i = 1; i < m_States.size(); ++i)
	{
		phases.emplace_back(m_States[i - 1].first,
		                    static_cast<int>(std::lround(m_States[i].second - m_States[i - 1].second)));
	}
	EXPECT_THAT(phases, ElementsAre(Pair(State::WaitingForRound, 16), Pair(State::RoundOne, 181),
	                                Pair(State::Stats, 11), Pair(State::WaitingForRoundTwo, 21),
	                                Pair(State::RoundTwo, 181), Pair(State::End, 11 + 11 + 11 + 6)));
	EXPECT_FALSE(GameDefs::GameMode::IsSidesSwitched()) << "for the next match";
}

TEST_F(GameModeTest, OnlyTheResultsOfARoundForbidShots)
{
	EXPECT_TRUE(GameModeBase::AllowsShooting()) << "there is no match yet";
	LoadBank();
	for (const auto& [state, isAllowed] :
	     {std::pair(State::RoundOne, true), std::pair(State::Stats, false), std::pair(State::WaitingForRoundTwo, true),
	      std::pair(State::End, false), std::pair(State::Quit, true)})
	{
		Mode().SetGameState(state);
		EXPECT_EQ(GameModeBase::AllowsShooting(), isAllowed) << static_cast<int>(state);
	}
}

TEST_F(GameModeTest, RoundEndsOnceAllSafesAreOpen)
{
	StartDuel();
	// Safes opened in the first round don't count in the second.
	for (const auto& [round, next] : {std::pair(State::RoundOne, State::Stats), std::pair(State::RoundTwo, State::End)})
	{
		ASSERT_TRUE(RunUntil(round));
		Run(20.0);
		ChosenDrill(0).SetState(DrillState::Finished);
		ChosenDrill(1).SetState(DrillState::Finished);
		Run(3.0);
		EXPECT_EQ(Mode().GameState(), round);
		ChosenDrill(2).SetState(DrillState::Finished);
		Run(1.1);
		EXPECT_EQ(Mode().GameState(), next);
	}
}

TEST_F(GameModeTest, ExtraTimeLastsUntilTheLastDrillEnds)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(1.0);
	// Bots would interfere with the drill.
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		bot->m_AICharacterSceneObject->SetActive(false);
	}
	Drill& drill = ChosenDrill(1);
	drill.m_TimeToDrill = 30.0f;
	Drill& faster = ChosenDrill(0);
	faster.m_TimeToDrill = 18.0f;
	Mode().SetSecondsLeft(10);
	drill.SetState(DrillState::Drilling);
	faster.SetState(DrillState::Drilling);
	Run(15.0);
	EXPECT_TRUE(Mode().IsExtraTime());
	EXPECT_EQ(Mode().SecondsLeft(), static_cast<int>(std::ceil(drill.RemainingTime())));
	EXPECT_NEAR(Mode().SecondsLeft(), 15, 1);
	Run(4.0);
	EXPECT_EQ(faster.State(), DrillState::Finished);
	EXPECT_TRUE(Mode().IsExtraTime());

	// The clock stops while police jam the drill.
	drill.SetState(DrillState::Jamming);
	const int left = Mode().SecondsLeft();
	Run(5.0);
	EXPECT_EQ(Mode().SecondsLeft(), left);
	EXPECT_EQ(Mode().GameState(), State::RoundOne);
	drill.SetState(DrillState::Drilling);
	Run(5.0);
	EXPECT_EQ(Mode().GameState(), State::RoundOne);

	// A repair that has already begun may be finished: the clock includes its time.
	drill.m_TimeToUnjamDrill = drill.m_TimeToPlaceDrill + 6.0f;
	drill.SetState(DrillState::Jammed);
	drill.SetState(DrillState::Placing);
	Run(0.1);
	EXPECT_EQ(Mode().SecondsLeft(), static_cast<int>(std::ceil(drill.RemainingTime() + drill.m_TimeToUnjamDrill)));
	drill.SetState(DrillState::Jammed);
	Run(0.1);
	EXPECT_FALSE(Mode().IsExtraTime());
	EXPECT_EQ(Mode().GameState(), State::Stats);
}

TEST_F(GameModeTest, RoundDoesNotEndWhilePoliceAreJammingADrill)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	GameModeAIManager::Instance()->CleanUpAIs(); // bots would interfere
	Mode().SetSecondsLeft(2);
	ChosenDrill(0).SetState(DrillState::Drilling);
	ChosenDrill(0).SetState(DrillState::Jamming);
	Run(5.0);
	EXPECT_TRUE(Mode().IsExtraTime());
	EXPECT_EQ(Mode().GameState(), State::RoundOne);
}

TEST_F(GameModeTest, LatestJammerOfASideDecidesWhenTheJammingEnds)
{
	LoadBank();
	Mode().SetIsSideJammed(Side::SideRed, 5.0f);
	Run(3.0);
	Mode().SetIsSideJammed(Side::SideRed, 5.0f);
	Mode().SetIsSideJammed(Side::SideBlue, 1.0f);
	Run(3.0);
	EXPECT_TRUE(Mode().IsRedJammed());
	EXPECT_FALSE(Mode().IsBlueJammed());
	Run(3.0);
	EXPECT_FALSE(Mode().IsRedJammed());
}

TEST_F(GameModeTest, MatchRunsToItsEndAfterAllPlayersLeft)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Leave("Robin");
	Leave("Olga");
	EXPECT_TRUE(RunUntil(State::Quit, 30.0));
}

TEST_F(GameModeTest, MatchAbandonedEarlyInTheSecondRoundIsRewarded)
{
	EXPECT_TRUE(IsRewarded(122));
}

TEST_F(GameModeTest, MatchAbandonedLateInTheSecondRoundIsNotRewarded)
{
	EXPECT_FALSE(IsRewarded(120));
}

TEST_F(GameModeTest, MatchEndsIfAllPlayersLeaveWhileLoading)
{
	Join("Robin", Side::SideRed);
	LoadBank();
	Run(5.0);
	EXPECT_EQ(Mode().GameState(), State::Init);
	Leave("Robin");
	EXPECT_TRUE(RunUntil(State::Quit, 30.0));
}

// --- Sides and characters ---

TEST_F(GameModeTest, SecondRoundSwapsTheSidesAndKeepsTheSafes)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	EXPECT_EQ(CharacterOf("Robin"), PlayerCharacter::Marlow);
	EXPECT_EQ(CharacterOf("Olga"), PlayerCharacter::NoraVance);
	const std::vector<engine::Ref<Drill>> drills = Mode().ChosenDrills();
	const auto team = Client("Robin").m_PlayerData->Team;
	SetDrills(DrillState::Finished);

	ASSERT_TRUE(RunUntil(State::WaitingForRoundTwo));
	EXPECT_TRUE(GameDefs::GameMode::IsSidesSwitched());
	EXPECT_EQ(Client("Robin").m_PlayerData->ActualSide, Side::SideBlue);
	EXPECT_EQ(Client("Robin").m_PlayerData->Team, team);
	EXPECT_EQ(Mode().ChosenDrills(), drills);
	EXPECT_EQ(drills[0]->Vault()->State(), VaultDoor::SafeState::Closed);
	EXPECT_EQ(CharacterOf("Robin"), PlayerCharacter::Unknown) << "still choosing a character";

	Mode().OnCHSRequestReceived(2, *Client("Robin").m_Connection);
	Run(14.0);
	EXPECT_EQ(CharacterOf("Robin"), PlayerCharacter::Unknown);
	Run(2.0);
	EXPECT_EQ(Mode().GameState(), State::WaitingForRoundTwo) << "the countdown before the round is still visible";
	EXPECT_EQ(CharacterOf("Robin"), PlayerCharacter::LuciaMarr);
	EXPECT_EQ(CharacterOf("Olga"), PlayerCharacter::Marlow);
}

TEST_F(GameModeTest, CharacterRequestsCountOnlyDuringTheSelection)
{
	Join("Robin", Side::SideRed);
	Join("Olga", Side::SideBlue);
	LoadBank();
	const auto choose = [](const std::string& inId, int inIndex) {
		Mode().OnCHSRequestReceived(inIndex, *Client(inId).m_Connection);
	};
	choose("Robin", 2);
	EXPECT_EQ(Client("Robin").m_PlayerData->ActualBuildIndex, 0) << "too early";

	HasLoaded(Client("Robin"));
	HasLoaded(Client("Olga"));
	Run(1.0);
	choose("Robin", 1);
	choose("Robin", 3);
	choose("Olga", 1);
	for (const int index : {-1, 4, 255})
	{
		EXPECT_ANY_THROW(choose("Olga", index)) << index;
	}
	engine::Connection stranger(1, engine::EndPoint(), nullptr);
	EXPECT_ANY_THROW(Mode().OnCHSRequestReceived(0, stranger));
	EXPECT_ANY_THROW(Mode().OnCHSClientReadyReceived(stranger));

	// A request from a connection that hasn't been admitted yet does no harm.
	const auto request = engine::Pooled<CHS_SelectionRequestEvent>::Take(CHS_SelectionRequestEvent::Meta());
	request->SetRaisedBy(&stranger);
	engine::SceneObject::Create("Listener").AddComponent<NetGameStateEventListener>().OnEvent(*request);

	ASSERT_TRUE(RunUntil(State::WaitingForRound));
	EXPECT_EQ(CharacterOf("Robin"), PlayerCharacter::Rigby) << "the last choice counts";
	EXPECT_EQ(CharacterOf("Olga"), PlayerCharacter::OwenTrask);
	choose("Olga", 3);
	EXPECT_EQ(Client("Olga").m_PlayerData->ActualBuildIndex, 5) << "too late";
}

TEST_F(GameModeTest, LockedChoiceFallsBackToAnOwnedBuildOfTheSide)
{
	Join("Robin", Side::SideRed);
	LoadBank();
	std::vector<ClassBuild>& builds = Client("Robin").m_PlayerData->ClassBuilds;
	ASSERT_EQ(builds.size(), 8u);
	builds[2].IsLocked = true;
	builds[3].IsLocked = true;
	HasLoaded(Client("Robin"));
	Run(1.0);
	Mode().OnCHSRequestReceived(2, *Client("Robin").m_Connection);
	EXPECT_EQ(Client("Robin").m_PlayerData->ActualBuildIndex, 0) << "never a police build";
}

// --- Leaving and rejoining ---

struct Return
{
	const char* Name;
	GameModeBase::GameModeState State;
	double Seconds; // until the player has a character again

	friend void PrintTo(const Return& inCase, std::ostream* outText) { *outText << inCase.Name; }
};

class ReturnTest : public GameModeTest, public testing::WithParamInterface<Return>
{
};

TEST_P(ReturnTest, RejoiningPlayerSpawnsAtTheRightTime)
{
	Join("Rosa", Side::SideRed);
	StartDuel();
	HasLoaded(Client("Rosa"));
	ASSERT_TRUE(RunUntil(GetParam().State));
	Leave("Robin");
	Run(1.0);
	ClientHolder& robin = Join("Robin", Side::SideRed);
	ASSERT_TRUE(robin.m_Rejoined);
	Run(0.5);
	HasLoaded(robin);
	const double start = engine::Time::Now();
	ASSERT_TRUE(RunFramesUntil([&] { return robin.m_PlayerSceneObject && Mode().IsRound(); }, 60.0, 1e6));
	EXPECT_NEAR(engine::Time::Now() - start, GetParam().Seconds, 1.0);
	Run(0.5);
	EXPECT_LT(robin.m_PlayerSceneObject->Position().Y, 10.0f) << "the player has been placed";
	EXPECT_FALSE(robin.m_PlayerSceneObject->GetComponent<PlayerStatus>()->IsDeath());
	EXPECT_EQ(robin.m_PlayerData->ActualSide, GetParam().State < State::Stats ? Side::SideRed : Side::SideBlue);
}

INSTANTIATE_TEST_SUITE_P(GameMode, ReturnTest,
                         testing::Values(Return{"WaitingForRound", GameModeBase::GameModeState::WaitingForRound, 14.5},
                                         Return{"RoundOne", GameModeBase::GameModeState::RoundOne, 0.0},
                                         // Together with all others, after the break.
                                         Return{"Stats", GameModeBase::GameModeState::Stats, 9.5 + 21.0},
                                         Return{"WaitingForRoundTwo", GameModeBase::GameModeState::WaitingForRoundTwo,
                                                19.5},
                                         Return{"RoundTwo", GameModeBase::GameModeState::RoundTwo, 0.0}),
                         [](const auto& inInfo) { return inInfo.param.Name; });

// Client and server load the weapons at different times, but must decide alike. Otherwise the server delays the
// player's first shots.
TEST_F(GameModeTest, OnlyPlayersWhoRejoinDuringARoundSkipTheMask)
{
	StartDuel();
	const auto returnAndTakeFirstWeapon = [&] {
		Leave("Robin");
		Run(0.5);
		const ClientHolder& robin = Join("Robin", Side::SideRed);
		HasLoaded(robin);
		const WeaponController* held = nullptr;
		const auto isHolding = [&] {
			const engine::SceneObject* body = robin.m_PlayerSceneObject.Get();
			const WeaponSelector* hands =
			    body != nullptr ? body->GetComponent<PlayerGameData>()->WeaponSelector() : nullptr;
			held = hands != nullptr ? hands->GetCurrentWeaponController() : nullptr;
			return held != nullptr;
		};
		EXPECT_TRUE(RunFramesUntil(isHolding, 30.0, 1e6));
		return held != nullptr ? held->m_WeaponID : WeaponDefs::WeaponID::Error;
	};
	ASSERT_TRUE(RunUntil(State::WaitingForRound));
	EXPECT_EQ(returnAndTakeFirstWeapon(), WeaponDefs::WeaponID::Mask);
	ASSERT_EQ(Mode().GameState(), State::RoundOne);
	EXPECT_EQ(returnAndTakeFirstWeapon(), Client("Robin").m_PlayerData->m_BigWeapon.m_ID);
}

class LateReturnTest : public GameModeTest, public testing::WithParamInterface<Return>
{
};

// The player disconnected before the match had any data of them, and therefore chooses a character first.
TEST_P(LateReturnTest, PlayerWhoDisconnectedWhileLoadingCanStillPlay)
{
	Join("Rosa", Side::SideRed);
	Leave("Rosa");
	StartDuel();
	ASSERT_TRUE(RunUntil(GetParam().State));
	Run(1.0);
	ClientHolder& rosa = Join("Rosa", Side::SideRed);
	EXPECT_FALSE(rosa.m_Rejoined);
	Run(0.5);
	HasLoaded(rosa);
	const double start = engine::Time::Now();
	ASSERT_TRUE(RunFramesUntil([&] { return rosa.m_PlayerSceneObject && Mode().IsRound(); }, 60.0, 1e6));
	EXPECT_NEAR(engine::Time::Now() - start, GetParam().Seconds, 1.0);
	Run(0.5);
	EXPECT_LT(rosa.m_PlayerSceneObject->Position().Y, 10.0f) << "she has been placed";
	EXPECT_EQ(rosa.m_PlayerData->Team, Client("Robin").m_PlayerData->Team) << "as her ticket says";
	const std::vector<BotHolder*> bots = GameModeAIManager::Instance()->GetAllAIs();
	EXPECT_EQ(bots.size(), 5u) << "one bot was removed for her";
}

INSTANTIATE_TEST_SUITE_P(GameMode, LateReturnTest,
                         testing::Values(Return{"RoundOne", GameModeBase::GameModeState::RoundOne, 15.0},
                                         Return{"Stats", GameModeBase::GameModeState::Stats, 9.5 + 21.0},
                                         Return{"RoundTwo", GameModeBase::GameModeState::RoundTwo, 15.0}),
                         [](const auto& inInfo) { return inInfo.param.Name; });

TEST_F(GameModeTest, PlayerWhoNeverPlayedCannotRejoinADecidedMatch)
{
	Join("Rosa", Side::SideRed);
	Leave("Rosa");
	StartDuel();
	ASSERT_TRUE(RunUntil(State::End));
	const LogLines log;
	const ClientHolder& rosa = Join("Rosa", Side::SideRed);
	Run(1.0);
	EXPECT_THAT(log.All(), Contains(HasSubstr("reason: Error_Disconnected_Match_Ended")));
	EXPECT_EQ(rosa.m_PlayerData, nullptr);
}

TEST_F(GameModeTest, OnlyPlayerCanRejoinDuringCharacterSelection)
{
	Join("Robin", Side::SideRed);
	LoadBank();
	HasLoaded(Client("Robin"));
	Run(5.0);
	Leave("Robin");
	HasLoaded(Join("Robin", Side::SideRed));
	ASSERT_TRUE(RunUntil(State::WaitingForRound, 30.0));
	EXPECT_EQ(CharacterOf("Robin"), PlayerCharacter::Marlow);
}

// Their selection ends after the time for loading.
TEST_F(GameModeTest, PlayerWhoLoadsSlowlyButInTimeStaysInTheMatch)
{
	Join("Robin", Side::SideRed);
	Join("Olga", Side::SideBlue);
	LoadBank();
	HasLoaded(Client("Robin"));
	Run(35.0);
	HasLoaded(Client("Olga"));
	ASSERT_TRUE(RunUntil(State::WaitingForRound));
	EXPECT_TRUE(Client("Olga").m_PlayerSceneObject);
}

TEST_F(GameModeTest, FinishingLoadingAtTheEndOfARoundCreatesOnlyOneCharacter)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::WaitingForRound));
	Join("Rosa", Side::SideRed);
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(0.1);
	Mode().SetSecondsLeft(1);
	HasLoaded(Client("Rosa"));
	ASSERT_TRUE(RunUntil(State::RoundTwo));
	Run(20.0);
	EXPECT_EQ(engine::FindComponents<NetPlayerState>(true).size(), 3u);
}

TEST_F(GameModeTest, RespawnedPlayersAreProtectedForFiveSeconds)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	// Drilling bots would prolong the round.
	GameModeAIManager::Instance()->CleanUpAIs();
	Run(1.0);
	const engine::Ref<PlayerStatus> status = Client("Robin").m_PlayerSceneObject->GetComponent<PlayerStatus>();
	const auto hurt = [&] { status->DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr); };
	hurt();
	EXPECT_TRUE(status->IsDeath());
	// The respawn takes five seconds, a tenth of which is spent by the character itself.
	Run(4.4);
	EXPECT_TRUE(status->IsDeath());
	Run(0.3);
	EXPECT_FALSE(status->IsDeath());
	hurt();
	EXPECT_FALSE(status->IsDeath());
	Run(5.0);
	hurt();
	EXPECT_TRUE(status->IsDeath());

	// After the end of the round, dead players don't respawn.
	Mode().SetSecondsLeft(0);
	Run(10.0);
	EXPECT_EQ(Mode().GameState(), State::Stats);
	EXPECT_TRUE(status->IsDeath());
}

TEST_F(GameModeTest, TutorialUsesOnlyTheLowestPremiumSafe)
{
	LoadBank();
	Mode().Holder().SetActive(false);
	SafesPolicyTutorial policy(Mode());
	policy.PrepareForRound();
	ASSERT_EQ(policy.ChosenDrills().size(), 1u);
	Drill& drill = *policy.ChosenDrills().front();
	EXPECT_EQ(drill.Difficulty(), Drill::DrillDifficulty::Premium);
	EXPECT_EQ(drill.m_TimeToDrill, 30.0f);
	policy.StartDrilling();
	EXPECT_EQ(drill.State(), DrillState::Drilling);
	policy.PrepareCopRound();
	Run(40.0);
	EXPECT_NE(drill.State(), DrillState::Finished);
	policy.Release();
}

TEST_F(GameModeTest, LeavingBeforeTheSecondRoundRecordsThePlayTimeOfOne)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(20.0);
	SetDrills(DrillState::Finished);
	ASSERT_TRUE(RunUntil(State::WaitingForRoundTwo));
	ASSERT_TRUE(RunFramesUntil([] { return Client("Robin").m_PlayerSceneObject != nullptr; }, 30.0, 1e6));
	Run(1.0);
	Leave("Robin");
	EXPECT_NEAR(MatchStatsHolder::Instance()->GetIndividualStatsOfInvalidClient("Robin").m_MatchDuration, 21, 2);
}

TEST_F(GameModeTest, RejoiningBetweenTheRoundsKeepsThePlayTimeOfTheFirst)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	Run(20.0);
	Leave("Robin");
	SetDrills(DrillState::Finished);
	ASSERT_TRUE(RunUntil(State::Stats));
	Join("Robin", Side::SideRed);
	ASSERT_TRUE(RunUntil(State::WaitingForRoundTwo));
	Leave("Robin");
	EXPECT_NEAR(MatchStatsHolder::Instance()->GetIndividualStatsOfInvalidClient("Robin").m_MatchDuration, 21, 2);
}

// The best player is disconnected when the match is decided.
TEST_F(GameModeTest, TieBreakStaysDecidedIfTheBestPlayerRejoinsLater)
{
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	MatchStatsHolder::Instance()->UpdateStatisticsSafeInteraction({"Robin"});
	Leave("Robin");
	GameReward::Instance()->SendRewardsToClients();
	Join("Robin", Side::SideRed);
	const auto victories = [](const std::string& inId) {
		return StatsSender::GetProfileStats(Client(inId), false).Find("Victories")->Number();
	};
	EXPECT_EQ(victories("Olga"), 1);
	EXPECT_EQ(victories("Robin"), 0);
}
