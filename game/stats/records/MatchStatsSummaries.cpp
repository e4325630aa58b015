// Summaries of the server's match statistics.

#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/net/schema/ResultEvents.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/records/MatchStatsToken.h"
#include "game/stats/results/GameReward.h"

#include <algorithm>
#include <array>
#include <functional>
#include <limits>

using MultiplayerDefs::Side;
using MultiplayerDefs::Team;

namespace
{

std::optional<ClassBuild> BuildOn(Side inSide, const PlayerMatchStatsHolder& inPlayer)
{
	const PlayerRoundStatsHolder* round = inPlayer.GetRoundStats(inSide);
	return round != nullptr ? round->ClassBuild : std::nullopt;
}

ClientIndividualStatsHolder Summarise(const PlayerMatchStatsHolder& inPlayer)
{
	ClientIndividualStatsHolder summary;
	summary.m_Kills = inPlayer.SumKills();
	summary.m_Deaths = inPlayer.SumDeaths();
	summary.m_AssistedKills = inPlayer.SumAssistKills();
	summary.m_HeadShots = inPlayer.SumHeadShots();
	summary.m_SuccessiveKills = inPlayer.BestKillStreak();
	summary.m_Drills = inPlayer.SumSafesStarted();
	summary.m_Jamms = inPlayer.SumSafesJammed();
	summary.m_BulletsHit = inPlayer.SumBulletsHit();
	summary.m_BulletsMissed = inPlayer.SumBulletsMissed();
	summary.m_GrenadesThrown = inPlayer.SumGrenadesThrown();
	summary.m_FirstDrill = inPlayer.BestFirstDrill();
	summary.m_FirstKill = inPlayer.BestFirstKill();
	summary.m_FastestRound = inPlayer.FastestRound();
	summary.m_Heister = BuildOn(Side::SideRed, inPlayer);
	summary.m_Enforcer = BuildOn(Side::SideBlue, inPlayer);
	summary.m_MatchFinished = inPlayer.MatchFinished();
	summary.m_MatchDuration = inPlayer.MatchDuration();
	summary.m_DamageDoneAllRounds = inPlayer.SumDamageDone();
	summary.m_IsFirstBlood = inPlayer.IsFirstBlood();
	summary.m_SafesSavedAllRounds = inPlayer.SumSafesSaved();
	summary.m_SafesStartedAllRounds = inPlayer.SumSafesStarted();
	return summary;
}

// Whether the player is in the match, or has rejoined and has no character yet.
bool IsHere(const PlayerMatchStatsHolder& inPlayer)
{
	return inPlayer.IsValid || ClientManager::GetClient(inPlayer.PlayerID) != nullptr;
}

ClientIndividualStatsHolder Find(const std::vector<PlayerMatchStatsHolder>& inPlayers, const std::string& inPlayerId,
                                 bool inIsWithInvalid)
{
	for (const PlayerMatchStatsHolder& player : inPlayers)
	{
		if (player.PlayerID == inPlayerId && (inIsWithInvalid || IsHere(player)))
		{
			return Summarise(player);
		}
	}
	return {};
}

template <class Value>
int Greatest(const Value& inValue)
{
	int greatest = 0;
	if (const MatchStatsHolder* stats = MatchStatsHolder::Instance())
	{
		for (const ClientIndividualStatsHolder& player : stats->GetIndividualStatsOfAllClients())
		{
			greatest = std::max(greatest, std::invoke(inValue, player));
		}
	}
	return greatest;
}

template <class T>
T ByScore(int inTeam1, int inTeam2, T inIfTeam1, T inIfTeam2, T inIfLevel)
{
	return inTeam1 > inTeam2 ? inIfTeam1 : inTeam2 > inTeam1 ? inIfTeam2 : inIfLevel;
}

} // namespace

// --- To the clients ---

void MatchStatsHolder::SendStatisticToClients(float inRoundTime)
{
	m_IsReported = true;
	for (const ClientGameRoundStatsHolder& team : m_GameMatchStats.GetTeamStats())
	{
		engine::Log::Information(team.ToString());
	}
	for (const ClientHolder* client : ClientManager::Clients())
	{
		SendStatisticToClient(*client, inRoundTime);
	}
}

void MatchStatsHolder::SendStatisticToClient(const ClientHolder& inClient, float inRoundTime) const
{
	// Clients that are still joining have played nothing.
	if (inClient.m_PlayerData == nullptr)
	{
		return;
	}
	const ClientIndividualStatsHolder player = GetIndividualStatsOfClient(inClient.m_PlayFabID);
	// When a player rejoins at the end of the match, the sides are already swapped, but their team is still the same.
	const Side side = MultiplayerDefs::GetSide(inClient.m_PlayerData->Team);
	const auto event = G_ScoreEvent::Create(inClient.m_Connection.Get());
	event->SetData(std::make_shared<MatchStatsToken>(inRoundTime, m_GameMatchStats.GetTeamStats(), player, side));
	engine::Network::Send(event);
	engine::Log::Information(player.ToString());
}

// --- Summaries ---

ClientIndividualStatsHolder MatchStatsHolder::GetIndividualStatsOfClient(const std::string& inPlayerId) const
{
	return Find(m_PlayerMatchStats, inPlayerId, false);
}

ClientIndividualStatsHolder MatchStatsHolder::GetIndividualStatsOfInvalidClient(const std::string& inPlayerId) const
{
	return Find(m_PlayerMatchStats, inPlayerId, true);
}

std::vector<ClientIndividualStatsHolder> MatchStatsHolder::GetIndividualStatsOfAllClients() const
{
	std::vector<ClientIndividualStatsHolder> summaries;
	for (const PlayerMatchStatsHolder& player : m_PlayerMatchStats)
	{
		summaries.push_back(GetIndividualStatsOfClient(player.PlayerID));
	}
	return summaries;
}

MatchStatsHolder::PlayerIds MatchStatsHolder::GetMostValuablePlayers(Team inTeam) const
{
	std::string best;
	int longest = 0;
	for (const PlayerMatchStatsHolder& player : m_PlayerMatchStats)
	{
		if (player.PlayerTeam == inTeam && player.BestKillStreak() > longest)
		{
			longest = player.BestKillStreak();
			best = player.PlayerID;
		}
	}
	return {best};
}

// --- Winners. Team1 plays the police first, and the heisters after the swap. ---

Team MatchStatsHolder::GetRoundWinner(int& outScore1, int& outScore2) const
{
	outScore1 = m_GameMatchStats.GetTeamStats(Team::Team1).m_TeamScoreInRound;
	outScore2 = m_GameMatchStats.GetTeamStats(Team::Team2).m_TeamScoreInRound;
	return ByScore(outScore1, outScore2, Team::Team1, Team::Team2, Team::NoTeam);
}

Side MatchStatsHolder::GetMatchWinner(int& outScore) const
{
	const int score1 = m_GameMatchStats.GetTeamStats(Team::Team1).TotalScore();
	const int score2 = m_GameMatchStats.GetTeamStats(Team::Team2).TotalScore();
	outScore = std::max(score1, score2);
	return ByScore(score1, score2, Side::SideRed, Side::SideBlue, Side::NoSide);
}

Side MatchStatsHolder::QuickMatchWinner()
{
	int score1 = 0;
	int score2 = 0;
	if (Instance() != nullptr)
	{
		Instance()->GetRoundWinner(score1, score2);
	}
	return ByScore(score1, score2, Side::SideBlue, Side::SideRed, Side::NoSide);
}

std::array<Side, 2> MatchStatsHolder::RegularMatchWinner()
{
	if (Instance() == nullptr)
	{
		return {Side::NoSide, Side::NoSide};
	}
	const auto team1 = Instance()->m_GameMatchStats.GetTeamStats(Team::Team1);
	const auto team2 = Instance()->m_GameMatchStats.GetTeamStats(Team::Team2);
	return {ByScore(team1.m_TeamScoreInPreviousRound, team2.m_TeamScoreInPreviousRound, Side::SideBlue, Side::SideRed,
	                Side::NoSide),
	        ByScore(team1.m_TeamScoreInRound, team2.m_TeamScoreInRound, Side::SideRed, Side::SideBlue, Side::NoSide)};
}

bool MatchStatsHolder::IsWinner(Side inSide) const
{
	return GameReward::IsClientWinner(m_GameMatchStats.GetTeamStats(), inSide);
}

bool MatchStatsHolder::IsWinner(Side inRoundSide, Side inPlayerSide) const
{
	if (inPlayerSide != Side::SideBlue && inPlayerSide != Side::SideRed)
	{
		return false;
	}
	const auto team1 = m_GameMatchStats.GetTeamStats(Team::Team1);
	const auto team2 = m_GameMatchStats.GetTeamStats(Team::Team2);
	if (inRoundSide == inPlayerSide)
	{
		return team1.m_TeamScoreInRound > team2.m_TeamScoreInRound;
	}
	return inRoundSide == MultiplayerDefs::GetOppositeSide(inPlayerSide) &&
	       team1.m_TeamScoreInPreviousRound > team2.m_TeamScoreInPreviousRound;
}

// --- The best values ---

int MatchStatsHolder::GetKillsMax()
{
	return Greatest(&ClientIndividualStatsHolder::m_Kills);
}

int MatchStatsHolder::GetEffectiveKillsMax()
{
	return Greatest([](const ClientIndividualStatsHolder& inPlayer) { return inPlayer.m_Kills - inPlayer.m_Deaths; });
}

int MatchStatsHolder::GetDeathsMin()
{
	int least = std::numeric_limits<int>::max();
	if (Instance() != nullptr)
	{
		for (const PlayerMatchStatsHolder& player : Instance()->m_PlayerMatchStats)
		{
			// Leaves out players who have left: they had less time to die.
			least = IsHere(player) ? std::min(least, player.SumDeaths()) : least;
		}
	}
	return least;
}

int MatchStatsHolder::GetDrillsStartedMax()
{
	return Greatest(&ClientIndividualStatsHolder::m_Drills);
}

int MatchStatsHolder::GetDrillsJammedMax()
{
	return Greatest(&ClientIndividualStatsHolder::m_Jamms);
}

int MatchStatsHolder::GetDamageDoneMax()
{
	return Greatest(&ClientIndividualStatsHolder::m_DamageDoneAllRounds);
}

int MatchStatsHolder::GetSuccessiveKillsMax()
{
	return Greatest(&ClientIndividualStatsHolder::m_SuccessiveKills);
}
