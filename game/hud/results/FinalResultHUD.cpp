#include "game/hud/results/FinalResultHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/defs/match/ColorDefs.h"
#include "game/hud/results/ResultBanner.h"
#include "game/hud/status/HUDTexts.h"
#include "game/hud/status/ScreenEffect.h"
#include "game/stats/records/MatchStatsHolderClient.h"
#include "game/stats/results/GameReward.h"

#include <cstdio>

namespace
{

const engine::Registration<FinalResultHUD> FINAL_RESULT_HUD_REGISTRATION("FinalResultHUD");

} // namespace

void FinalResultHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_FinalResulText", &FinalResultHUD::m_FinalResulText);
	outType.Field("m_FinalResulGradient", &FinalResultHUD::m_FinalResulGradient);
	outType.Field("m_LevelNameText", &FinalResultHUD::m_LevelNameText);
	outType.Field("m_MatchTimeText", &FinalResultHUD::m_MatchTimeText);
	outType.Field("m_VictoryFX", &FinalResultHUD::m_VictoryFX);
	outType.Field("m_DefeatFX", &FinalResultHUD::m_DefeatFX);
}

std::string FinalResultHUD::GetLevelName()
{
	return engine::ToUpper(HUDTexts::Get(engine::Scenes::Active().Name()));
}

std::string FinalResultHUD::ConvertToTimeString(float inSeconds)
{
	const int seconds = static_cast<int>(inSeconds);
	char text[16];
	std::snprintf(text, sizeof(text), "%02d:%02d", seconds / 60 % 60, seconds % 60);
	return text;
}

void FinalResultHUD::SetFinalResult(const std::vector<ClientGameRoundStatsHolder>& inTeams, float inRoundTime)
{
	StartTask(SetFinalText(MatchStatsHolderClient::TotalWinIsDraw(inTeams.at(0), inTeams.at(1)), ++m_TaskID));
	if (m_LevelNameText)
	{
		m_LevelNameText->SetText(GetLevelName());
	}
	if (m_MatchTimeText)
	{
		m_MatchTimeText->SetText(HUDTexts::Get("HUD_MATCH_TIME") + " " + ConvertToTimeString(inRoundTime));
	}
}

engine::Task FinalResultHUD::SetFinalText(bool inIsDraw, int inTaskID)
{
	while (!GameReward::IsRewardReceived())
	{
		co_await engine::NextFrame();
	}
	if (inTaskID != m_TaskID)
	{
		co_return;
	}
	const bool isWon = MatchStatsHolderClient::DidThisClientWinTotal();
	const std::string text = HUDTexts::Get(isWon ? "HUD_VICTORY" : "HUD_DEFEATED");
	m_FinalResulText->SetText(inIsDraw ? HUDTexts::Get("HUD_STATISTIC") + " " + text : text);
	m_FinalResulGradient->SetColor(ResultBanner::ColorOf(isWon));
}

engine::Task FinalResultHUD::ShowFinalFX(bool inIsWon, bool inHasSound)
{
	return ResultBanner::ShowParticleEffects(inIsWon ? m_VictoryFX : m_DefeatFX, inHasSound);
}
