#include "game/core/data/Json.h"
#include "game/match/policies/ScorePolicy.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/records/MatchStatsToken.h"
#include "game/stats/results/GameReward.h"
#include "game/stats/results/StatsSender.h"

#include "tests/game/stats/StatsMatch.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST_F(StatsMatch, PointsStayWithTheTeamWhenTheSidesAreSwapped)
{
	ClientHolder& officer = Play("officer", Team::Team1);
	ClientHolder& robber = Play("robber", Team::Team2);
	Book().StartNewRound();
	Book().UpdateScoreSafes(Side::SideRed, 200, 2);
	Book().UpdateStatisticsSafes(Side::SideRed);
	Kill("officer", "robber");
	EXPECT_EQ(Book().GameMatchStats().GetTeamStats()[0].m_TeamScoreInRound, 10);
	EXPECT_THAT(Book().GameMatchStats().GetTeamStats()[1].m_SafesScore, ElementsAre(0, 0, 200));

	SwapSides();
	Book().StartNewRound();
	Spawn(officer);
	// The other player is still recorded as a heister.
	Book().UpdateScoreSafes(Side::SideRed, 400, 0);
	Spawn(robber);
	Book().UpdateScoreSafes(Side::SideBlue, 100, 1);
	Kill("officer", "robber");

	const auto teams = Book().GameMatchStats().GetTeamStats();
	EXPECT_EQ(teams[0].m_TeamScoreInPreviousRound, 10);
	EXPECT_EQ(teams[0].m_TeamScoreInRound, 410);
	EXPECT_EQ(teams[0].m_KillsAllRounds, 2);
	EXPECT_EQ(teams[1].m_TeamScoreInPreviousRound, 200);
	EXPECT_EQ(teams[1].m_TeamScoreInRound, 100);
	EXPECT_EQ(teams[1].m_EnemyKillsAllRounds, 2);
	EXPECT_EQ(teams[1].m_DeathsAllRounds, 2);
	EXPECT_EQ(teams[1].m_SafesOpenedAllRounds, 1);
	EXPECT_THAT(MatchStatsHolder::RegularMatchWinner(), ElementsAre(Side::SideRed, Side::SideRed));
	int score = 0;
	EXPECT_EQ(Book().GetMatchWinner(score), Side::SideRed);
	EXPECT_EQ(score, 420);
}

TEST_F(StatsMatch, SafeCountsAsOpenedOnce)
{
	Play("robber", Team::Team2);
	Book().StartNewRound();
	ScorePolicy::UpdateScore(EventType::SafeStandardStarted, Side::SideRed, 1);
	ScorePolicy::UpdateScore(EventType::Drilling, Side::SideRed, 1);
	ScorePolicy::UpdateScore(EventType::SafeStandardDrilled, Side::SideRed, 1);
	const ClientGameRoundStatsHolder team = Book().GameMatchStats().GetTeamStats(Team::Team2);
	EXPECT_EQ(team.m_TeamScoreInRound, 10 + 5 + 200);
	EXPECT_EQ(team.m_SafesOpenedAllRounds, 1);
}

TEST_F(StatsMatch, EveryClientGetsTheResultOfItsOwnTeam)
{
	Play("first", Team::Team1);
	Play("second", Team::Team2);
	Book().StartNewRound();
	Kill("first", "second");
	const auto hasWon = [](Side inSide) {
		return MatchStatsToken(0.0f, Book().GameMatchStats().GetTeamStats(), {}, inSide).m_RoundWinner;
	};
	EXPECT_TRUE(hasWon(Side::SideBlue));
	EXPECT_FALSE(hasWon(Side::SideRed));
	EXPECT_FALSE(hasWon(Side::NoSide));
	SwapSides();
	Book().StartNewRound();
	EXPECT_FALSE(hasWon(Side::SideBlue));
	EXPECT_TRUE(hasWon(Side::SideRed));
	EXPECT_TRUE(Book().IsWinner(Side::SideRed));
	EXPECT_FALSE(Book().IsWinner(Side::SideBlue));
}

TEST_F(StatsMatch, DrawGoesToTheTeamOfTheBestPlayer)
{
	const auto winner = [] { return GameReward::GetWinners(Book().GameMatchStats().GetTeamStats()); };
	EXPECT_EQ(winner().Team, Team::NoTeam);
	EXPECT_FALSE(winner().HasWon(Team::NoTeam));

	Play("first", Team::Team1);
	ClientHolder& second = Play("second", Team::Team2);
	Join("still loading", Team::Team1).m_PlayerData = nullptr;
	Book().StartNewRound();
	// Gives no points, but makes the player the best one.
	Book().UpdateStatisticsSafeInteraction({"second"});
	EXPECT_EQ(winner().Team, Team::Team2);
	EXPECT_EQ(winner().Achievements.back(), GameReward::AchievementType::BestPlayer);
	SwapSides();
	Book().StartNewRound();
	Spawn(second);
	EXPECT_EQ(winner().Team, Team::Team2);
}

TEST_F(StatsMatch, RejoiningPlayersKeepTheirStatistics)
{
	Play("leaver", Team::Team2);
	Play("stayer", Team::Team1);
	Book().StartNewRound();
	Kill("leaver", "stayer");
	Leave("leaver");
	EXPECT_EQ(Of("leaver").m_Kills, 0);
	EXPECT_EQ(Book().GetIndividualStatsOfInvalidClient("leaver").m_Kills, 1);
	// No player is left on the heisters' side.
	Book().UpdateScoreSafes(Side::SideRed, 200, 0);
	EXPECT_EQ(Book().GameMatchStats().GetTeamStats()[1].m_TeamScoreInRound, 10);

	Play("leaver", Team::Team2);
	Kill("leaver", "stayer");
	EXPECT_EQ(Of("leaver").m_Kills, 2);
	EXPECT_EQ(Of("leaver").m_SuccessiveKills, 2);
	EXPECT_EQ(Book().GetIndividualStatsOfAllClients().size(), 2u);
}

TEST_F(StatsMatch, OnlyPlayersOfBothRoundsHaveFinishedTheMatch)
{
	ClientHolder& player = Play("player", Team::Team1);
	Book().StartNewRound();
	const auto endRound = [](const std::string& inId) { Book().UpdatePlayerCounters(inId, EventType::RoundEnded); };
	endRound("player");
	EXPECT_FALSE(Of("player").m_MatchFinished);
	SwapSides();
	Book().StartNewRound();
	Spawn(player);
	Play("late", Team::Team2);
	endRound("player");
	endRound("late");
	EXPECT_TRUE(Of("player").m_MatchFinished);
	EXPECT_FALSE(Of("late").m_MatchFinished);
}

TEST_F(StatsMatch, RejoiningAsTheRoundEndsAddsNoPlayingTime)
{
	ClientHolder& stayer = Play("stayer", Team::Team1);
	Play("returner", Team::Team2);
	Book().StartNewRound();
	RunSeconds(3.5);
	Leave("returner");
	Book().UpdatePlayerCounters("stayer", EventType::RoundEnded);
	SwapSides();
	Book().StartNewRound();
	Spawn(stayer);
	RunSeconds(6.0);
	Join("returner", Team::Team2);
	for (const char* id : {"stayer", "returner"})
	{
		Book().UpdatePlayerCounters(id, EventType::RoundEnded);
	}
	EXPECT_EQ(Of("stayer").m_MatchDuration, 4 + 10);
	EXPECT_EQ(Of("returner").m_MatchDuration, 4);
	EXPECT_EQ(Of("returner").m_FastestRound, 0);
}

TEST_F(StatsMatch, RoundCountsForPlayersWhoAreStillRejoiningAsItEnds)
{
	Play("stayer", Team::Team1);
	Book().StartNewRound();
	SwapSides();
	Play("returner", Team::Team2);
	Book().StartNewRound();
	RunSeconds(3.5);
	Leave("returner");
	Join("returner", Team::Team2);
	RunSeconds(6.0);
	Book().UpdatePlayerCounters("returner", EventType::RoundEnded);
	EXPECT_EQ(Of("returner").m_MatchDuration, 10);
}

TEST_F(StatsMatch, LostRoundsAreNotTheFastestWonRound)
{
	using GameDefs::GameMode;
	GameMode::SetModeType(GameMode::GameModeType::Regular);
	ClientHolder& first = Play("first", Team::Team1);
	ClientHolder& second = Play("second", Team::Team2);
	const auto play = [](double inSeconds, const char* inWinner, const char* inLoser) {
		Book().StartNewRound();
		RunSeconds(inSeconds);
		Kill(inWinner, inLoser);
		for (const char* id : {inWinner, inLoser})
		{
			Book().UpdatePlayerCounters(id, EventType::RoundEnded);
		}
		SwapSides();
	};
	const auto fastestWonRound = [](const ClientHolder& inClient) {
		return StatsSender::GetProfileStats(inClient, false).Find("FastestWonRound")->Number();
	};
	play(3.5, "first", "second");
	Spawn(first);
	Spawn(second);
	play(6.0, "second", "first");
	EXPECT_EQ(fastestWonRound(first), 4);
	EXPECT_EQ(fastestWonRound(second), 10);
}

TEST_F(StatsMatch, TheSecondRoundCountsForPlayersWhoWereLostBeforeTheFirst)
{
	Play("leaver", Team::Team1);
	Join("returner", Team::Team2);
	Leave("returner");
	Book().StartNewRound();
	RunSeconds(3.5);
	Book().UpdatePlayerCounters("leaver", EventType::RoundEnded);
	Leave("leaver");
	SwapSides();
	Play("returner", Team::Team2);
	Book().StartNewRound();
	RunSeconds(6.0);
	Book().UpdatePlayerCounters("returner", EventType::RoundEnded);
	EXPECT_EQ(Of("returner").m_MatchDuration, 10);
}

TEST_F(StatsMatch, EachSideKeepsItsOwnBuild)
{
	ClientHolder& player = Play("player", Team::Team1);
	Book().StartNewRound();
	SwapSides();
	// The second round begins before any player has spawned in it.
	Book().StartNewRound();
	EXPECT_FALSE(Of("player").m_Heister);
	Spawn(player);
	ASSERT_TRUE(Of("player").m_Enforcer && Of("player").m_Heister);
	EXPECT_EQ(Of("player").m_Enforcer->PlayerCharacter, Character::OwenTrask);
	EXPECT_EQ(Of("player").m_Heister->PlayerCharacter, Character::Rigby);
}

TEST_F(StatsMatch, StreaksFirstBloodAndHeadshots)
{
	Play("first", Team::Team1);
	Play("second", Team::Team2);
	Book().StartNewRound();
	Kill("first", "second");
	Kill("first", "second");
	Kill("second", "first");
	Kill("first", "second");
	EXPECT_EQ(Of("first").m_SuccessiveKills, 2);
	EXPECT_TRUE(Of("first").m_IsFirstBlood);
	EXPECT_FALSE(Of("second").m_IsFirstBlood);
	Book().StartNewRound();
	Kill("second", "first");
	EXPECT_TRUE(Of("second").m_IsFirstBlood);

	// Several pellets in one head count as one headshot. A headshot of another player at that moment is counted
	// separately.
	RunSeconds(1.0);
	Book().UpdatePlayerCounters("first", EventType::HeadShot);
	RunSeconds(0.2);
	Book().UpdatePlayerCounters("first", EventType::HeadShot);
	Book().UpdatePlayerCounters("second", EventType::HeadShot);
	EXPECT_EQ(Of("first").m_HeadShots, 1);
	EXPECT_EQ(Of("second").m_HeadShots, 1);
	RunSeconds(0.3);
	Book().UpdatePlayerCounters("first", EventType::HeadShot);
	EXPECT_EQ(Of("first").m_HeadShots, 2);
}

TEST_F(StatsMatch, EventsAfterTheReportAreIgnored)
{
	Book().InitializeIfNotPresent("bot", Team::Team1, Side::SideBlue, "Bot");
	Book().StartNewRound();
	Kill("bot", "nobody");
	Book().SendStatisticToClients(180.0f);
	Kill("bot", "nobody");
	EXPECT_EQ(Of("bot").m_Kills, 1);
}

TEST_F(StatsMatch, TimesAreRelativeToTheRound)
{
	Play("player", Team::Team2);
	Play("officer", Team::Team1);
	Book().StartNewRound();
	RunSeconds(3.5);
	Kill("player", "nobody");
	Book().UpdatePlayerCounters("player", EventType::SafePremiumDrilled);
	Book().UpdatePlayerCounters("officer", EventType::SafePremiumDrilled);
	RunSeconds(2.0);
	Kill("player", "nobody");
	EXPECT_EQ(Of("player").m_FirstKill, 4);
	EXPECT_EQ(Of("player").m_FirstDrill, 4);
	EXPECT_EQ(Of("officer").m_FirstDrill, 0) << "the officer has jammed the drill";
	Leave("player");
	EXPECT_EQ(Book().GetIndividualStatsOfInvalidClient("player").m_MatchDuration, 6);
	EXPECT_EQ(Book().GetIndividualStatsOfInvalidClient("player").m_FastestRound, 0);
}

TEST_F(StatsMatch, UsingADrillTwiceCountsAsOneJam)
{
	Play("officer", Team::Team1);
	Play("robber", Team::Team2);
	Book().StartNewRound();
	Book().UpdateStatisticsSafeInteraction({"officer", "officer", "robber", "stranger"});
	EXPECT_EQ(Of("officer").m_Jamms, 1);
	EXPECT_EQ(Of("officer").m_Drills, 0);
	EXPECT_EQ(Of("robber").m_Drills, 1);
}

// Written to the log, for players who doubt their score.
TEST(PlayerRoundStatsTest, TextContainsAllCounters)
{
	PlayerMatchStatsHolder player;
	player.PlayerName = "Anna";
	player.PlayerID = "1F";
	player.PlayerTeam = MultiplayerDefs::Team::Team2;
	player.AddNewRound(MultiplayerDefs::Side::SideRed);
	PlayerRoundStatsHolder& round = *player.ActualRoundStats();
	for (const int time : {12, 15})
	{
		round.OnKill(time);
	}
	round.OnDeath();
	round.OnKill(40);
	round.OnSafeDrilled(70);
	round.OnSafeDrilled(90);
	round.AssistedKills = 4;
	round.HeadShots = 5;
	round.Jamms = 6;
	round.BulletsHit = 7;
	round.BulletsMissed = 8;
	round.GrenadesThrown = 9;
	round.RoundDuration = 180;
	round.RoundFinished = true;
	EXPECT_EQ(round.ToString(),
	          "PlayerRoundStatsHolder PlayerSide: SideRed, Kills: 3, Deaths: 1, AssistedKills: 4, HeadShots: 5, "
	          "SuccessiveKillsBest: 2, SafesOpened: 2, Jamms: 6, BulletHit: 7, BulletsMissed: 8, GrenadesThrown: 9, "
	          "FirstDrill: 70, FirstKill: 12, RoundDuration: 180, RoundFinished: True");
	EXPECT_EQ(player.ToString(),
	          "PlayerMatchStatsHolder PlayerName: Anna, PlayerID: 1F, Team: Team2, m_Rounds.Count: 1");
}

TEST_F(StatsMatch, PlayersWhoRejoinAfterTheEndShareTheirTeamsResult)
{
	using GameDefs::GameMode;
	for (const auto mode : {GameMode::GameModeType::Casual, GameMode::GameModeType::Regular})
	{
		GameMode::SetModeType(mode);
		const ClientHolder& winner = Play("winner", Team::Team1);
		const ClientHolder& loser = Play("loser", Team::Team2);
		Book().StartNewRound();
		Kill("winner", "loser");
		SwapSides();
		const auto victories = [](const ClientHolder& inClient) {
			return StatsSender::GetProfileStats(inClient, false).Find("Victories")->Number();
		};
		EXPECT_EQ(victories(winner), 1) << static_cast<int>(mode);
		EXPECT_EQ(victories(loser), 0) << static_cast<int>(mode);
	}
}
