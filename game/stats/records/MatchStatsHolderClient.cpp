#include "game/stats/records/MatchStatsHolderClient.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/net/schema/ResultEvents.h"

#include <algorithm>

namespace
{

const engine::Registration<MatchStatsHolderClient> MATCH_STATS_HOLDER_CLIENT_REGISTRATION("MatchStatsHolderClient");
const engine::Registration<MatchStateHolderClientEventListener>
    MATCH_STATE_HOLDER_CLIENT_EVENT_LISTENER_REGISTRATION("MatchStateHolderClientEventListener");

} // namespace

void MatchStatsHolderClient::ReceiveScoreFromServer(const MatchStatsToken* inToken)
{
	if (inToken == nullptr)
	{
		return;
	}
	m_ClientGameStats = inToken->GameStats;
	m_ClientIndividualStats = inToken->IndividualStats;
	m_IsWinner = inToken->m_RoundWinner;
	m_AchievementList = inToken->m_AchievementList;
	for (const ClientGameRoundStatsHolder& team : *m_ClientGameStats)
	{
		engine::Log::Information(team.ToString());
	}
	engine::Log::Information(m_ClientIndividualStats.ToString());
	OnClientMatchStatsChanged(*m_ClientGameStats, m_ClientIndividualStats, inToken->RoundTime);
}

std::vector<MatchStatsHolderClient::AchievementType> MatchStatsHolderClient::AchievementList()
{
	return Instance() != nullptr ? Instance()->m_AchievementList : std::vector<AchievementType>();
}

bool MatchStatsHolderClient::DidThisClientWinTotal()
{
	return Instance() != nullptr && Instance()->m_IsWinner;
}

bool MatchStatsHolderClient::DidThisClientWinRound()
{
	const MatchStatsHolderClient* stats = Instance();
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (stats == nullptr || player == nullptr || !stats->m_ClientGameStats || stats->m_ClientGameStats->size() < 2)
	{
		return DidThisClientWinTotal();
	}
	const TeamStats& teams = *stats->m_ClientGameStats;
	const std::size_t own = player->MultiplayerTeam() == MultiplayerDefs::Team::Team1 ? 0 : 1;
	const int lead = teams[own].m_TeamScoreInRound - teams[1 - own].m_TeamScoreInRound;
	return lead != 0 ? lead > 0 : DidThisClientWinTotal();
}

bool MatchStatsHolderClient::TotalWinIsDraw(const ClientGameRoundStatsHolder& inLeft,
                                            const ClientGameRoundStatsHolder& inRight)
{
	return inLeft.TotalScore() == inRight.TotalScore();
}

bool MatchStatsHolderClient::DidThisClientWinRoundPerfect(const ClientGameRoundStatsHolder& inTeam1,
                                                          const ClientGameRoundStatsHolder& inTeam2)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const bool isTeam1 = player != nullptr && player->MultiplayerTeam() == MultiplayerDefs::Team::Team1;
	const std::vector<int>& safes = (isTeam1 ? inTeam2 : inTeam1).m_SafesScore;
	return std::none_of(safes.begin(), safes.end(), [](int inScore) { return inScore > 0; });
}

void MatchStateHolderClientEventListener::OnEvent(G_ScoreEvent& inEvent)
{
	if (MatchStatsHolderClient* stats = MatchStatsHolderClient::Instance())
	{
		stats->ReceiveScoreFromServer(dynamic_cast<const MatchStatsToken*>(inEvent.Data().get()));
	}
}
