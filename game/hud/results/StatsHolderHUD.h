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

// Fills all panels after a round. The player's own team always stands on the left.
class StatsHolderHUD final : public engine::Component
{
public:
	using TeamStats = std::vector<ClientGameRoundStatsHolder>; // Team1's first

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

	// Of whoever has played that side in the round; the first round's screen and then the second one's.
	Panels m_TeamResultsHeister;
	Panels m_TeamResultsCop;
	Labels m_LeftTeamTexts;
	Labels m_RightTeamTexts;
	std::vector<engine::Ref<engine::Image>> m_LeftTeamImages; // by the screen as well
	std::vector<engine::Ref<engine::Image>> m_RightTeamImages;
	engine::Ref<StatsSummaryHUD> m_StatsSummary;
	std::vector<engine::Ref<StatsSummaryHUD>> m_OwnSummaries; // of the player alone, on the last screen
	engine::Ref<FinalResultHUD> m_FinalResultHud;
};
