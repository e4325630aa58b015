/*
 * Writes match statistics into text labels. The team figures come from the AllRounds totals of the
 * team record and the player figures from the individual record, and SetStats passes both on in
 * one call. A setter overwrites its own group of labels and leaves the other group as it was. The
 * labels are used unchecked, so they must be set before the first call.
 */
#include "game/hud/results/StatsSummaryHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/stats/records/ClientGameRoundStatsHolder.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"

namespace
{

const engine::Registration<StatsSummaryHUD> STATS_SUMMARY_HUD_REGISTRATION("StatsSummaryHUD");

} // namespace

void StatsSummaryHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TeamKills", &StatsSummaryHUD::m_TeamKills);
	outType.Field("m_EnemyTeamKills", &StatsSummaryHUD::m_EnemyTeamKills);
	outType.Field("m_TeamSafesOpened", &StatsSummaryHUD::m_TeamSafesOpened);
	outType.Field("m_TeamSafesSaved", &StatsSummaryHUD::m_TeamSafesSaved);
	outType.Field("m_Kills", &StatsSummaryHUD::m_Kills);
	outType.Field("m_Deaths", &StatsSummaryHUD::m_Deaths);
	outType.Field("m_BestKillStreak", &StatsSummaryHUD::m_BestKillStreak);
	outType.Field("m_SafesOpened", &StatsSummaryHUD::m_SafesOpened);
	outType.Field("m_SafesSaved", &StatsSummaryHUD::m_SafesSaved);
}

void StatsSummaryHUD::SetTeam(const ClientGameRoundStatsHolder& inTeam)
{
	m_TeamKills->SetText(std::to_string(inTeam.m_KillsAllRounds));
	m_EnemyTeamKills->SetText(std::to_string(inTeam.m_EnemyKillsAllRounds));
	m_TeamSafesOpened->SetText(std::to_string(inTeam.m_SafesOpenedAllRounds));
	m_TeamSafesSaved->SetText(std::to_string(inTeam.m_SafesSavedAllRounds));
}

void StatsSummaryHUD::SetPlayer(const ClientIndividualStatsHolder& inPlayer)
{
	m_Kills->SetText(std::to_string(inPlayer.m_Kills));
	m_Deaths->SetText(std::to_string(inPlayer.m_Deaths));
	// Two labels read fields with other names: the best streak comes from m_SuccessiveKills here,
	// and the opened safes from m_Drills below.
	m_BestKillStreak->SetText(std::to_string(inPlayer.m_SuccessiveKills));
	m_SafesOpened->SetText(std::to_string(inPlayer.m_Drills));
	m_SafesSaved->SetText(std::to_string(inPlayer.m_SafesSavedAllRounds));
}

void StatsSummaryHUD::SetStats(const ClientGameRoundStatsHolder& inTeam, const ClientIndividualStatsHolder& inPlayer)
{
	SetTeam(inTeam);
	SetPlayer(inPlayer);
}
