#include "game/hud/round/RoundBannersHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Label.h"
#include "game/defs/match/ColorDefs.h"
#include "game/hud/status/HUDTexts.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/host/ServerSettingsData.h"

namespace
{

const engine::Registration<CountdownHUD> COUNTDOWN_REGISTRATION("CountdownHUD");
const engine::Registration<RoundSideHUD> ROUND_SIDE_REGISTRATION("RoundSideHUD");
const engine::Registration<ObjectivesHUD> OBJECTIVES_REGISTRATION("ObjectivesHUD");

constexpr int FIRST_DIGIT = 5;

// The first two maps are banks, the third one is a row of shops.
const char* MapObjective()
{
	const std::string& map = engine::Scenes::Active().Name();
	const bool isBank = map == ServerSettingsData::MapNames[0] || map == ServerSettingsData::MapNames[1];
	return isBank ? "HUD_ENTER_BANK" : "HUD_ENTER_STORES";
}

std::string UpperCase(const std::string& inKey)
{
	return engine::ToUpper(HUDTexts::Get(inKey));
}

} // namespace

// --- Before a round ---

void CountdownHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TimeCountDownText", &CountdownHUD::m_TimeCountDownText);
}

void CountdownHUD::HandleEnabled()
{
	HUDBase::HandleEnabled();
	m_TimeCountDownText->SetText("");
	m_TimeCountDownText->Holder().SetActive(false);
}

void CountdownHUD::HandleDisabled()
{
	HUDBase::HandleDisabled();
	// Disabling may not have stopped the countdown yet.
	StopTasks();
	m_IsCounterStarted = false;
}

void CountdownHUD::OnSecondsLeftChange()
{
	using State = GameModeBase::GameModeState;
	const GameModeBase& mode = *GameManager::CurrentGameMode();
	if (mode.GameState() != State::WaitingForRound && mode.GameState() != State::WaitingForRoundTwo)
	{
		return;
	}
	if (mode.SecondsLeft() > mode.SecondsAtStartRoundOne())
	{
		m_TimeCountDownText->Holder().SetActive(false);
	}
	else if (!m_IsCounterStarted)
	{
		m_IsCounterStarted = true;
		StartTask(CountDown(mode.SecondsLeft()));
	}
}

engine::Task CountdownHUD::CountDown(int inSeconds)
{
	m_TimeCountDownText->Holder().SetActive(true);
	for (int left = inSeconds; left >= 1; --left)
	{
		m_TimeCountDownText->SetText(left <= FIRST_DIGIT ? std::to_string(left) : std::string());
		co_await ReadingSeconds(1.0);
	}
	m_TimeCountDownText->Holder().SetActive(false);
	m_IsCounterStarted = false;
}

// --- Side and objective ---

void RoundSideHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SideText", &RoundSideHUD::m_SideText);
}

void RoundSideHUD::InitCurrentClientPlayerGameData()
{
	m_SideText->SetColor(IsPolice() ? ColorDefs::CopBlueLight : ColorDefs::HeisterRedLight);
	m_SideText->SetText(HUDTexts::Get(IsPolice() ? "HUD_COP" : "HUD_HEISTER"));
}

void ObjectivesHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("ObjectiveLeft", &ObjectivesHUD::ObjectiveLeft);
	outType.Field("ObjectiveRight", &ObjectivesHUD::ObjectiveRight);
	outType.Field("ObjectiveLeftSecond", &ObjectivesHUD::ObjectiveLeftSecond);
	outType.Field("ObjectiveRightSecond", &ObjectivesHUD::ObjectiveRightSecond);
}

void ObjectivesHUD::InitCurrentClientPlayerGameData()
{
	const std::string left = UpperCase(IsPolice() ? "HUD_PROTECT_SAFES" : MapObjective());
	ObjectiveLeft->SetText(left);
	ObjectiveLeftSecond->SetText(left);
	const std::string right = IsPolice() ? UpperCase("HUD_DEFEND_SAFES") : " " + UpperCase("HUD_KILL_COPS");
	ObjectiveRight->SetText(right);
	ObjectiveRightSecond->SetText(right);
}
