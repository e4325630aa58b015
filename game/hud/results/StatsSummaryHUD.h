/*
 * Declares a panel of nine labels, four for the team and five for the player, which can be filled
 * one group at a time or together.
 */
#pragma once

#include "engine/core/Component.h"

namespace engine
{
class Label;
}

struct ClientGameRoundStatsHolder;
struct ClientIndividualStatsHolder;

// Statistics of the local player and their team, for the whole match so far.
class StatsSummaryHUD final : public engine::Component
{
public:
	void SetTeam(const ClientGameRoundStatsHolder& inTeam);
	void SetPlayer(const ClientIndividualStatsHolder& inPlayer);
	void SetStats(const ClientGameRoundStatsHolder& inTeam, const ClientIndividualStatsHolder& inPlayer);

	static void Describe(engine::TypeDescription& outType);

private:
	// The first four belong to SetTeam, the other five to SetPlayer. The setters don't test them
	// for null.
	engine::Ref<engine::Label> m_TeamKills;
	engine::Ref<engine::Label> m_EnemyTeamKills;
	engine::Ref<engine::Label> m_TeamSafesOpened;
	engine::Ref<engine::Label> m_TeamSafesSaved;
	engine::Ref<engine::Label> m_Kills;
	engine::Ref<engine::Label> m_Deaths;
	engine::Ref<engine::Label> m_BestKillStreak;
	engine::Ref<engine::Label> m_SafesOpened;
	engine::Ref<engine::Label> m_SafesSaved;
};
