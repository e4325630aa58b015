/*
 * Controls the labels of two team tables, one for a single round and one with a total for each of
 * two rounds. The first can be switched between the two sides, which changes its icons, heading
 * and colours together. Both describe the fields of TeamHUDBase before their own.
 */
#include "unused/hud/results/TeamTablesHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/defs/match/ColorDefs.h"

namespace
{

const engine::Registration<TeamHUD> TEAM_HUD_REGISTRATION("TeamHUD");
const engine::Registration<TeamFinalHUD> TEAM_FINAL_HUD_REGISTRATION("TeamFinalHUD");

} // namespace

// --- One round ---

void TeamHUD::Describe(engine::TypeDescription& outType)
{
	TeamHUDBase::Describe(outType);
	outType.Field("m_HeisterIcon", &TeamHUD::m_HeisterIcon);
	outType.Field("m_CopIcon", &TeamHUD::m_CopIcon);
	outType.Field("m_CategoryText", &TeamHUD::m_CategoryText);
	outType.Field("m_TotalText", &TeamHUD::m_TotalText);
	outType.Field("m_TotalKills", &TeamHUD::m_TotalKills);
	outType.Field("m_TotalDeaths", &TeamHUD::m_TotalDeaths);
	outType.Field("m_Kills", &TeamHUD::m_Kills);
	outType.Field("m_Deaths", &TeamHUD::m_Deaths);
	outType.Field("m_Scores", &TeamHUD::m_Scores);
	outType.Operation("SetHeister", &TeamHUD::SetHeister);
	outType.Operation("SetCop", &TeamHUD::SetCop);
}

void TeamHUD::SetHeister()
{
	SetSide(false);
}

void TeamHUD::SetCop()
{
	SetSide(true);
}

// Everything that depends on the side is set here, so exactly one of the two icons is active
// afterwards. The choice doesn't depend on the side shown before, so calls can be repeated or come
// in either order.
void TeamHUD::SetSide(bool inIsPolice)
{
	m_HeisterIcon->SetActive(!inIsPolice);
	m_CopIcon->SetActive(inIsPolice);
	m_CategoryText->SetText(inIsPolice ? "ENFORCERS" : "HEISTERS");
	// The total's label shares the colour of the heading but keeps its text.
	for (const engine::Ref<engine::Label>& text : {m_CategoryText, m_TotalText})
	{
		text->SetColor(inIsPolice ? ColorDefs::CopBlueLight : ColorDefs::HeisterRedLight);
	}
}

void TeamHUD::SetStats(const std::vector<PlayerMatchStatsHolder>&)
{
	ResetAll();
}

// Leaves the side alone: icons, heading and colours stay as SetSide left them.
void TeamHUD::ResetAll()
{
	for (const Labels& column : {m_Names, m_Kills, m_Deaths, m_Scores})
	{
		ResetText(column);
	}
	for (const engine::Ref<engine::Label>& total : {m_TotalKills, m_TotalDeaths, m_TotalScore})
	{
		total->SetText("0");
	}
}

// --- Both rounds ---

void TeamFinalHUD::Describe(engine::TypeDescription& outType)
{
	TeamHUDBase::Describe(outType);
	outType.Field("m_TotalScoreRoundOne", &TeamFinalHUD::m_TotalScoreRoundOne);
	outType.Field("m_TotalScoreRoundTwo", &TeamFinalHUD::m_TotalScoreRoundTwo);
}

void TeamFinalHUD::SetStats(const std::vector<PlayerMatchStatsHolder>&)
{
	ResetAll();
}

void TeamFinalHUD::ResetAll()
{
	// This table has no columns for kills, deaths or scores of players, so the names are the only
	// one to reset.
	ResetText(m_Names);
	for (const engine::Ref<engine::Label>& total : {m_TotalScoreRoundOne, m_TotalScoreRoundTwo, m_TotalScore})
	{
		total->SetText("0");
	}
}

// The colour lasts through ResetAll, which changes only the text of the totals.
void TeamFinalHUD::SetTotalScoreRoundOneColor(const engine::Color& inColor)
{
	m_TotalScoreRoundOne->SetColor(inColor);
}

void TeamFinalHUD::SetTotalScoreRoundTwoColor(const engine::Color& inColor)
{
	m_TotalScoreRoundTwo->SetColor(inColor);
}
