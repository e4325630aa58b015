#pragma once

#include "engine/core/Component.h"
#include "game/stats/records/ClientGameRoundStatsHolder.h"

#include <vector>

namespace engine
{
class Image;
class Label;
} // namespace engine

class FinalResultHUD;
class PlayerGameData;
class StatsSummaryHUD;
class TeamResultHUD;
struct ClientIndividualStatsHolder;

// Fills all result panels after a round. The player's own team is always on the left.
class StatsHolderHUD final : public engine::Component
{
public:
	using TeamStats = std::vector<ClientGameRoundStatsHolder>; // Team1 first

	void SetMatchStats(const TeamStats& inTeams, const ClientIndividualStatsHolder& inPlayer, float inRoundTime);

	static void Describe(engine::TypeDescription& outType);

private:
	using Panels = std::vector<engine::Ref<TeamResultHUD>>;
	using Labels = std::vector<engine::Ref<engine::Label>>;

	void SetBothTeams(const PlayerGameData& inOwn, const TeamStats& inTeams,
	                  const ClientIndividualStatsHolder& inPlayer);
	void SetSideTeamTexts();
	void MirrorTeamResults();
	void SetHeaderColors(std::size_t inScreen);
	void SetTeamResults(const Panels& inPanels, const ClientGameRoundStatsHolder& inOwn,
	                    const ClientGameRoundStatsHolder& inOther, bool inIsPolice);
	engine::Task ShowScoreFX(engine::Ref<TeamResultHUD> inPanel);
	engine::Task ShowFinalScoreFX(engine::Ref<TeamResultHUD> inPanel);

	// For the team that played this side in the round. One panel for the first round's screen and one for the second's.
	Panels m_TeamResultsHeister;
	Panels m_TeamResultsCop;
	Labels m_LeftTeamTexts;
	Labels m_RightTeamTexts;
	std::vector<engine::Ref<engine::Image>> m_LeftTeamImages; // one for each of the two screens
	std::vector<engine::Ref<engine::Image>> m_RightTeamImages;
	engine::Ref<StatsSummaryHUD> m_StatsSummary;
	std::vector<engine::Ref<StatsSummaryHUD>> m_OwnSummaries; // only the player's own, on the last screen
	engine::Ref<FinalResultHUD> m_FinalResultHud;
};
