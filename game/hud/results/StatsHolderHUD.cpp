#include "game/hud/results/StatsHolderHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRect.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/hud/results/FinalResultHUD.h"
#include "game/hud/results/StatsSummaryHUD.h"
#include "game/hud/results/TeamResultHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"

using MultiplayerDefs::Side;
using MultiplayerDefs::Team;

namespace
{

const engine::Registration<StatsHolderHUD> STATS_HOLDER_HUD_REGISTRATION("StatsHolderHUD");

constexpr engine::Color ROUND_TOTAL_COLOR{1.0f, 1.0f, 1.0f, 0.5f};
constexpr engine::Color FINAL_TOTAL_COLOR{1.0f, 1.0f, 1.0f, 1.0f};
constexpr float HEADER_ALPHA = 0.75f;
// Delays until the banner has made room for the panels.
constexpr double SECONDS_BEFORE_SCORE_FX = 1.2;
constexpr double SECONDS_BEFORE_FINAL_SCORE_FX = 1.7;

double PoseSeconds()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return mode != nullptr ? static_cast<double>(mode->RoundEndPoseTime()) : 0.0;
}

void MirrorPositon(engine::SceneObject* outObject)
{
	if (engine::UiRect* rect = outObject != nullptr ? engine::UiRect::Find(*outObject) : nullptr)
	{
		rect->SetAnchoredPosition({-rect->AnchoredPosition().X, rect->AnchoredPosition().Y});
	}
}

} // namespace

void StatsHolderHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TeamResultsHeister", &StatsHolderHUD::m_TeamResultsHeister);
	outType.Field("m_TeamResultsCop", &StatsHolderHUD::m_TeamResultsCop);
	outType.Field("m_LeftTeamTexts", &StatsHolderHUD::m_LeftTeamTexts);
	outType.Field("m_RightTeamTexts", &StatsHolderHUD::m_RightTeamTexts);
	outType.Field("m_LeftTeamImages", &StatsHolderHUD::m_LeftTeamImages);
	outType.Field("m_RightTeamImages", &StatsHolderHUD::m_RightTeamImages);
	outType.Field("m_StatsSummary", &StatsHolderHUD::m_StatsSummary);
	outType.Field("m_OwnSummaries", &StatsHolderHUD::m_OwnSummaries);
	outType.Field("m_FinalResultHud", &StatsHolderHUD::m_FinalResultHud);
}

void StatsHolderHUD::SetMatchStats(const TeamStats& inTeams, const ClientIndividualStatsHolder& inPlayer,
                                   float inRoundTime)
{
	if (inTeams.size() < 2)
	{
		return;
	}
	for (const engine::Ref<StatsSummaryHUD>& summary : m_OwnSummaries)
	{
		summary->SetPlayer(inPlayer);
	}
	m_FinalResultHud->SetFinalResult(inTeams, inRoundTime);
	// A client that reconnects after the last round has no character, and so no side.
	if (const PlayerGameData* player = PlayerGameData::CurrentClient())
	{
		SetBothTeams(*player, inTeams, inPlayer);
	}
}

void StatsHolderHUD::SetBothTeams(const PlayerGameData& inOwn, const TeamStats& inTeams,
                                  const ClientIndividualStatsHolder& inPlayer)
{
	SetSideTeamTexts();
	MirrorTeamResults();
	const bool isTeam1 = inOwn.MultiplayerTeam() == Team::Team1;
	const bool isTeam1Police = isTeam1 == (inOwn.MultiplayerSide() == Side::SideBlue);
	const ClientGameRoundStatsHolder& heisters = inTeams[isTeam1Police ? 1 : 0];
	const ClientGameRoundStatsHolder& police = inTeams[isTeam1Police ? 0 : 1];
	SetTeamResults(m_TeamResultsHeister, heisters, police, false);
	SetTeamResults(m_TeamResultsCop, police, heisters, true);
	m_StatsSummary->SetStats(inTeams[isTeam1 ? 0 : 1], inPlayer);
}

// --- Positions ---

void StatsHolderHUD::SetSideTeamTexts()
{
	const auto write = [](const Labels& inTexts, const std::string& inText) {
		for (const engine::Ref<engine::Label>& text : inTexts)
		{
			text->SetText(inText);
		}
	};
	write(m_LeftTeamTexts, HUDTexts::Get("HUD_YOUR_TEAM"));
	write(m_RightTeamTexts, HUDTexts::Get("HUD_RIVAL_TEAM"));
}

// The panels are made for a player on the heisters' side. A team plays the police in one round only, so each screen is
// mirrored at most once.
void StatsHolderHUD::MirrorTeamResults()
{
	const PlayerGameData& player = *PlayerGameData::CurrentClient();
	if (player.MultiplayerSide() != Side::SideBlue)
	{
		return;
	}
	const std::size_t screen = player.MultiplayerTeam() == Team::Team1 ? 0 : 1;
	for (const Panels* panels : {&m_TeamResultsHeister, &m_TeamResultsCop})
	{
		TeamResultHUD& panel = *(*panels)[screen];
		const engine::Label* total = screen == 0 ? panel.TotalScore() : panel.FinalTotalScore();
		MirrorPositon(&panel.Holder());
		MirrorPositon(total != nullptr ? total->Holder().Parent() : nullptr);
		panel.FlaresSetActive(panels == &m_TeamResultsCop);
	}
	SetHeaderColors(screen);
}

void StatsHolderHUD::SetHeaderColors(std::size_t inScreen)
{
	const auto faded = [](engine::Color inColor) {
		inColor.A *= HEADER_ALPHA;
		return inColor;
	};
	m_LeftTeamImages[inScreen]->SetColor(faded(ColorDefs::CopBlue));
	m_RightTeamImages[inScreen]->SetColor(faded(ColorDefs::HeisterRed));
}

// --- Scores ---

void StatsHolderHUD::SetTeamResults(const Panels& inPanels, const ClientGameRoundStatsHolder& inOwn,
                                    const ClientGameRoundStatsHolder& inOther, bool inIsPolice)
{
	for (const engine::Ref<TeamResultHUD>& panel : inPanels)
	{
		panel->SetStats(inOwn, inIsPolice);
		const bool isRoundWon = inOwn.m_TeamScoreInRound > inOther.m_TeamScoreInRound;
		const bool isFirstRoundWon = inOwn.m_TeamScoreInPreviousRound > inOther.m_TeamScoreInPreviousRound;
		const bool isMatchWon = inOwn.TotalScore() > inOther.TotalScore();
		panel->SetTotalScoreColor(isRoundWon ? ColorDefs::HUDGreen : ROUND_TOTAL_COLOR);
		panel->SetRoundOneTotalScoreColor(isFirstRoundWon ? ColorDefs::HUDGreen : ROUND_TOTAL_COLOR);
		panel->SetFinalTotalScoreColor(isMatchWon ? ColorDefs::HUDGreen : FINAL_TOTAL_COLOR);
		if (isRoundWon)
		{
			StartTask(ShowScoreFX(panel));
		}
		if (isMatchWon)
		{
			StartTask(ShowFinalScoreFX(panel));
		}
	}
}

engine::Task StatsHolderHUD::ShowScoreFX(engine::Ref<TeamResultHUD> inPanel)
{
	co_await engine::Seconds(PoseSeconds() + SECONDS_BEFORE_SCORE_FX);
	if (inPanel)
	{
		inPanel->PlayScoreFX();
	}
}

engine::Task StatsHolderHUD::ShowFinalScoreFX(engine::Ref<TeamResultHUD> inPanel)
{
	co_await engine::Seconds(PoseSeconds() + SECONDS_BEFORE_FINAL_SCORE_FX);
	if (inPanel)
	{
		inPanel->PlayFinalScoreFX();
	}
}
