// Apart from the token's wire form: whoever only reads packets needs no match.

#include "game/defs/MultiplayerDefs.h"
#include "game/stats/GameReward.h"
#include "game/stats/MatchStatsToken.h"

MatchStatsToken::MatchStatsToken(float inRoundTime, std::vector<ClientGameRoundStatsHolder> inTeams,
                                 ClientIndividualStatsHolder inPlayer, MultiplayerDefs::Side inPlayerSide)
    : IndividualStats(std::move(inPlayer)), RoundTime(inRoundTime), GameStats(std::move(inTeams))
{
	GameReward::Winners winners = GameReward::GetWinners(GameStats);
	m_RoundWinner = winners.HasWon(MultiplayerDefs::GetTeam(inPlayerSide));
	m_AchievementList = std::move(winners.Achievements);
}
