#include "game/stats/records/GameMatchStatsHolder.h"

#include <algorithm>
#include <numeric>

using MultiplayerDefs::Team;
using TeamStatsHolder = GameRoundStatsHolder::TeamStatsHolder;

int TeamStatsHolder::ScoreTotal() const
{
	return std::accumulate(m_SafesScoreTeam.begin(), m_SafesScoreTeam.end(), ScoreTeam);
}

int TeamStatsHolder::GetSafeScore(const std::vector<int>& inScores, int inIndex)
{
	return inIndex >= 0 && inIndex < static_cast<int>(inScores.size()) ? inScores[static_cast<std::size_t>(inIndex)]
	                                                                   : 0;
}

void TeamStatsHolder::IncreaseSafeScore(std::vector<int>& outScores, int inIndex, int inAmount)
{
	const auto index = static_cast<std::size_t>(inIndex);
	outScores.resize(std::max(outScores.size(), index + 1));
	outScores[index] += inAmount;
}

const TeamStatsHolder* GameRoundStatsHolder::GetTeamStats(Team inTeam) const
{
	const auto found = std::find_if(m_TeamStatsHolderList.begin(), m_TeamStatsHolderList.end(),
	                                [&](const TeamStatsHolder& inStats) { return inStats.Team == inTeam; });
	return found != m_TeamStatsHolderList.end() ? &*found : nullptr;
}

TeamStatsHolder* GameRoundStatsHolder::GetTeamStats(Team inTeam)
{
	return const_cast<TeamStatsHolder*>(std::as_const(*this).GetTeamStats(inTeam));
}

const GameRoundStatsHolder* GameMatchStatsHolder::GetRound(int inIndex) const
{
	return inIndex < RoundCount() ? &m_Rounds[static_cast<std::size_t>(inIndex)] : nullptr;
}

std::vector<ClientGameRoundStatsHolder> GameMatchStatsHolder::GetTeamStats() const
{
	return {GetTeamStats(Team::Team1), GetTeamStats(Team::Team2)};
}

ClientGameRoundStatsHolder GameMatchStatsHolder::GetTeamStats(Team inTeam) const
{
	ClientGameRoundStatsHolder summary;
	if (m_Rounds.empty() || m_Rounds.front().GetTeamStats(inTeam) == nullptr)
	{
		return summary;
	}
	if (m_Rounds.size() == 2)
	{
		summary.m_TeamScoreInPreviousRound = m_Rounds.front().GetTeamStats(inTeam)->ScoreTotal();
	}
	const TeamStatsHolder& current = *m_Rounds.back().GetTeamStats(inTeam);
	summary.m_SafesScore = current.m_SafesScoreTeam;
	summary.m_TeamScoreInRound = current.ScoreTotal();
	summary.m_KillsInRound = current.Kills;
	summary.m_EnemiesScoreInRound = current.ScoreTeam;
	for (const GameRoundStatsHolder& round : m_Rounds)
	{
		const TeamStatsHolder& team = *round.GetTeamStats(inTeam);
		summary.m_KillsAllRounds += team.Kills;
		summary.m_DeathsAllRounds += team.Deaths;
		summary.m_SafesOpenedAllRounds += team.SafesOpened;
		summary.m_SafesSavedAllRounds += team.SafesSaved;
		summary.m_EnemyKillsAllRounds += round.GetTeamStats(MultiplayerDefs::GetOppositeTeam(inTeam))->Kills;
	}
	return summary;
}
