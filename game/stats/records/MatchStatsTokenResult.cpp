// Separate from the serialization, so that code that only reads packets does not depend on the match.

#include "game/defs/match/MultiplayerDefs.h"
#include "game/stats/records/MatchStatsToken.h"
#include "game/stats/results/GameReward.h"

MatchStatsToken::MatchStatsToken(float inRoundTime, std::vector<ClientGameRoundStatsHolder> inTeams,
                                 ClientIndividualStatsHolder inPlayer, MultiplayerDefs::Side inPlayerSide)
    : IndividualStats(std::move(inPlayer)), RoundTime(inRoundTime), GameStats(std::move(inTeams))
{
	GameReward::Winners winners = GameReward::GetWinners(GameStats);
	m_RoundWinner = winners.HasWon(MultiplayerDefs::GetTeam(inPlayerSide));
	m_AchievementList = std::move(winners.Achievements);
}
