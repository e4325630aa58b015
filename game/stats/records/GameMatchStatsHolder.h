#pragma once

#include "game/defs/match/MultiplayerDefs.h"
#include "game/stats/records/ClientGameRoundStatsHolder.h"

#include <vector>

// Statistics of both teams in one round.
class GameRoundStatsHolder
{
public:
	struct TeamStatsHolder
	{
		explicit TeamStatsHolder(MultiplayerDefs::Team inTeam) : Team(inTeam) {}

		std::vector<int> m_SafesScoreTeam; // by the safe's index in the level
		int ScoreTeam = 0;                 // everything but the safes
		int Kills = 0;
		int Deaths = 0;
		int SafesOpened = 0;
		int SafesSaved = 0;
		MultiplayerDefs::Team Team;

		int ScoreTotal() const;
		// Returns 0 for a safe without points.
		int GetSafeScore(int inIndex) const { return GetSafeScore(m_SafesScoreTeam, inIndex); }
		void IncreaseSafeScore(int inIndex, int inAmount) { IncreaseSafeScore(m_SafesScoreTeam, inIndex, inAmount); }

		static int GetSafeScore(const std::vector<int>& inScores, int inIndex);
		// Grows the list as needed.
		static void IncreaseSafeScore(std::vector<int>& outScores, int inIndex, int inAmount);

		// --- Not called yet ---
		int GetSafesCount() const { return static_cast<int>(m_SafesScoreTeam.size()); }
	};

	// Returns nullptr for `NoTeam`.
	TeamStatsHolder* GetTeamStats(MultiplayerDefs::Team inTeam);
	const TeamStatsHolder* GetTeamStats(MultiplayerDefs::Team inTeam) const;

private:
	std::vector<TeamStatsHolder> m_TeamStatsHolderList{TeamStatsHolder(MultiplayerDefs::Team::Team1),
	                                                   TeamStatsHolder(MultiplayerDefs::Team::Team2)};
};

// Statistics of both teams in the whole match, round by round.
class GameMatchStatsHolder
{
public:
	// Returns nullptr before the first round.
	GameRoundStatsHolder* ActualRoundStats() { return m_Rounds.empty() ? nullptr : &m_Rounds.back(); }
	const GameRoundStatsHolder* ActualRoundStats() const { return m_Rounds.empty() ? nullptr : &m_Rounds.back(); }
	int RoundCount() const { return static_cast<int>(m_Rounds.size()); }
	const GameRoundStatsHolder* GetRound(int inIndex) const;
	void AddNewRound() { m_Rounds.emplace_back(); }

	// Team1 first.
	std::vector<ClientGameRoundStatsHolder> GetTeamStats() const;
	ClientGameRoundStatsHolder GetTeamStats(MultiplayerDefs::Team inTeam) const;

private:
	std::vector<GameRoundStatsHolder> m_Rounds;
};
