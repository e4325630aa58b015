/*
 * Fills a team's result panel from its round record. SetStats first clears old values through
 * ResetAll, then SetAll hands a safe score to each of the first three rows and the kills to the
 * fourth, and writes the totals. Labels and icons that a row or panel may lack are tested before
 * use, so one class can serve both rounds and both kinds of row. The rows and flares themselves
 * are used unchecked.
 */
#include "game/hud/results/TeamResultHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/hud/status/HUDTexts.h"
#include "game/hud/status/ScreenEffect.h"
#include "game/stats/records/ClientGameRoundStatsHolder.h"

#include <algorithm>

namespace
{

const engine::Registration<StatsLineHUD> STATS_LINE_HUD_REGISTRATION("StatsLineHUD");
const engine::Registration<TeamResultHUD> TEAM_RESULT_HUD_REGISTRATION("TeamResultHUD");

constexpr engine::Color LOST_SAFE_COLOR{1.0f, 0.4f, 0.4f, 1.0f};
constexpr engine::Color GAINED_SAFE_COLOR{1.0f, 1.0f, 1.0f, 1.0f};

void SetNumber(const engine::Ref<engine::Label>& inText, int inNumber)
{
	// Labels that this kind of row or panel lacks are unset, and the number is then dropped.
	if (inText)
	{
		inText->SetText(std::to_string(inNumber));
	}
}

} // namespace

// --- Row ---

void StatsLineHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SafeStateText", &StatsLineHUD::m_SafeStateText);
	outType.Field("m_ScoreText", &StatsLineHUD::m_ScoreText);
	outType.Field("m_KilledText", &StatsLineHUD::m_KilledText);
	outType.Field("m_NotOpened", &StatsLineHUD::m_NotOpened);
	outType.Field("m_Opened", &StatsLineHUD::m_Opened);
}

void StatsLineHUD::SetSafeScore(int inScore, bool inIsPolice)
{
	SetNumber(m_ScoreText, inScore);
	// Any positive score counts as gained: 1 gives HUD_OPENED to heisters or HUD_DEFENDED to
	// police, while 0 gives the NOT text in the lost color.
	const bool isGained = inScore >= 1;
	if (m_SafeStateText)
	{
		const char* police = isGained ? "HUD_DEFENDED" : "HUD_NOT_DEFENDED";
		const char* heisters = isGained ? "HUD_OPENED" : "HUD_NOT_OPENED";
		m_SafeStateText->SetText(HUDTexts::Get(inIsPolice ? police : heisters));
		m_SafeStateText->SetColor(isGained ? GAINED_SAFE_COLOR : LOST_SAFE_COLOR);
	}
	// The icon shows whether the safe is open, whichever side gets the points.
	ShowSafe(isGained != inIsPolice);
}

void StatsLineHUD::SetKillsScore(int inKills, int inScore)
{
	if (m_KilledText)
	{
		m_KilledText->SetText("x " + std::to_string(inKills));
	}
	SetNumber(m_ScoreText, inScore);
}

void StatsLineHUD::ShowSafe(bool inIsOpen)
{
	if (m_Opened)
	{
		m_Opened->SetActive(inIsOpen);
	}
	if (m_NotOpened)
	{
		m_NotOpened->SetActive(!inIsOpen);
	}
}

void StatsLineHUD::Reset()
{
	// A cleared row shows a closed safe. A kills row has neither icon, so this does nothing there.
	SetNotOpened();
	for (const engine::Ref<engine::Label>& text : {m_ScoreText, m_SafeStateText, m_KilledText})
	{
		if (text)
		{
			text->SetText({});
		}
	}
}

// --- Team ---

void TeamResultHUD::Describe(engine::TypeDescription& outType)
{
	TeamHUDBase::Describe(outType);
	outType.Field("m_StatsLines", &TeamResultHUD::m_StatsLines);
	outType.Field("m_Flares", &TeamResultHUD::m_Flares);
	outType.Field("m_FirstRoundScore", &TeamResultHUD::m_FirstRoundScore);
	outType.Field("m_FinalTotalScore", &TeamResultHUD::m_FinalTotalScore);
	outType.Field("m_FinalEffect", &TeamResultHUD::m_FinalEffect);
}

void TeamResultHUD::ResetAll()
{
	for (const engine::Ref<StatsLineHUD>& line : m_StatsLines)
	{
		line->Reset();
	}
	// The round total restarts at 0, but the final total goes blank. m_FirstRoundScore isn't
	// cleared here and keeps its old text until SetAll writes it.
	SetNumber(m_TotalScore, 0);
	if (m_FinalTotalScore)
	{
		m_FinalTotalScore->SetText({});
	}
}

void TeamResultHUD::SetStats(const ClientGameRoundStatsHolder& inTeam, bool inIsPolice)
{
	ResetAll();
	SetAll(inTeam, inIsPolice);
}

void TeamResultHUD::SetAll(const ClientGameRoundStatsHolder& inTeam, bool inIsPolice)
{
	for (std::size_t i = 0; i < SAFE_LINES; ++i)
	{
		// A record with fewer than three safe scores is filled up with 0. With scores {2}, the
		// second and third rows get 0, so heisters see closed safes there and police see open
		// ones.
		m_StatsLines[i]->SetSafeScore(i < inTeam.m_SafesScore.size() ? inTeam.m_SafesScore[i] : 0, inIsPolice);
	}
	// Index 3 is the kills row, so m_StatsLines must hold at least four rows. The index isn't
	// checked.
	m_StatsLines[SAFE_LINES]->SetKillsScore(inTeam.m_KillsInRound, inTeam.m_EnemiesScoreInRound);
	SetNumber(m_TotalScore, inTeam.m_TeamScoreInRound);
	SetNumber(m_FirstRoundScore, inTeam.m_TeamScoreInPreviousRound);
	SetNumber(m_FinalTotalScore, inTeam.TotalScore());
}

void TeamResultHUD::SetRoundOneTotalScoreColor(const engine::Color& inColor)
{
	if (m_FirstRoundScore)
	{
		m_FirstRoundScore->SetColor(inColor);
	}
}

void TeamResultHUD::SetFinalTotalScoreColor(const engine::Color& inColor)
{
	if (m_FinalTotalScore)
	{
		m_FinalTotalScore->SetColor(inColor);
	}
}

void TeamResultHUD::PlayFinalScoreFX()
{
	if (m_FinalEffect)
	{
		m_FinalEffect->Play();
	}
}

void TeamResultHUD::FlaresSetActive(bool inIsActive)
{
	for (const engine::Ref<engine::SceneObject>& flare : m_Flares)
	{
		flare->SetActive(inIsActive);
	}
}
