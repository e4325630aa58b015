#pragma once

#include <string>
#include <vector>

// A team's statistics, as sent to the clients at the end of a round.
struct ClientGameRoundStatsHolder
{
	std::vector<int> m_SafesScore; // in this round, by the safe's index in the level
	int m_KillsInRound = 0;
	int m_EnemiesScoreInRound = 0; // without the safes
	int m_KillsAllRounds = 0;
	int m_EnemyKillsAllRounds = 0;
	int m_DeathsAllRounds = 0;
	int m_SafesOpenedAllRounds = 0;
	int m_SafesSavedAllRounds = 0;
	int m_TeamScoreInRound = 0;
	int m_TeamScoreInPreviousRound = 0;

	// Both rounds.
	int TotalScore() const { return m_TeamScoreInRound + m_TeamScoreInPreviousRound; }

	std::string ToString() const;
};
