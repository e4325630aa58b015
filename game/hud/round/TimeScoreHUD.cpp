#include "game/hud/round/TimeScoreHUD.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/GameMode.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/hud/status/ScreenEffect.h"
#include "game/match/heist/Drill.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/stats/records/MatchStatsHolderClient.h"

#include <algorithm>
#include <cstdio>

using MultiplayerDefs::Side;

namespace
{

const engine::Registration<TimeScoreHUD> TIME_SCORE_REGISTRATION("TimeScoreHUD");

constexpr const char* HURRY_UP = "HUDHurryUp";
constexpr float HURRY_UP_SECONDS = 4.0f;

constexpr int LAST_MINUTE = 60;
// Players who join later aren't told that a minute is left.
constexpr int LATEST_ANNOUNCEMENT = 55;
constexpr int LAST_HALF_MINUTE = 30;
constexpr int LAST_SECONDS = 15;
constexpr engine::Color YELLOW{1.0f, 0.9215687f, 0.01568628f, 1.0f};

} // namespace

void TimeScoreHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("TimeText", &TimeScoreHUD::TimeText);
	outType.Field("m_ExtraTime", &TimeScoreHUD::m_ExtraTime);
	outType.Field("m_ExtraTimeText", &TimeScoreHUD::m_ExtraTimeText);
	outType.Field("m_ExtraTimePause", &TimeScoreHUD::m_ExtraTimePause);
	outType.Field("m_ExtraTimerFX", &TimeScoreHUD::m_ExtraTimerFX);
	outType.Field("m_HurryUp", &TimeScoreHUD::m_HurryUp);
	outType.Field("m_HurryUpTimeText", &TimeScoreHUD::m_HurryUpTimeText);
	outType.Field("m_YourTeamScore", &TimeScoreHUD::m_YourTeamScore);
	outType.Field("m_RivalTeamScore", &TimeScoreHUD::m_RivalTeamScore);
}

void TimeScoreHUD::HandleCreated()
{
	m_Color = TimeText->Color();
}

void TimeScoreHUD::HandleEnabled()
{
	HUDBase::HandleEnabled();
	SwitchExtraTime();
	m_YourTeamScore->SetText("0");
	m_RivalTeamScore->SetText("0");
	m_IsFXPlaying = false;
	m_IsHurryUp = false;
	if (MatchStatsHolderClient* stats = MatchStatsHolderClient::Instance())
	{
		Listen(stats->OnMatchStatsChanged, &TimeScoreHUD::OnOnMatchStatsChanged);
		// If this is enabled in the middle of a round, it must not wait for the next point.
		SetMatchStats();
	}
	StartTask(WaitForDrills());
	// No announcements yet: this is enabled when the round begins, a moment before the new time arrives.
	WriteClock();
}

void TimeScoreHUD::HandleDisabled()
{
	HUDBase::HandleDisabled();
	// The round may end while the notice is shown, and with it the task that would hide it.
	engine::UiManager::Hide(HURRY_UP, true);
}

// --- Clock ---

void TimeScoreHUD::OnSecondsLeftChange()
{
	if (WriteClock())
	{
		const GameModeBase& mode = *GameManager::CurrentGameMode();
		AnnounceTime(mode.SecondsLeft(), mode.IsExtraTime());
	}
}

bool TimeScoreHUD::WriteClock()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode == nullptr || !mode->IsRound())
	{
		return false;
	}
	if (GameDefs::GameMode::IsTutorial())
	{
		TimeText->Holder().Parent()->SetActive(false); // the tutorial has no time limit
		return false;
	}
	const int seconds = mode->SecondsLeft();
	TimeText->SetColor(seconds <= LAST_SECONDS ? RED : seconds <= LAST_MINUTE ? YELLOW : m_Color);
	char text[32];
	std::snprintf(text, sizeof(text), "%02d:%02d", seconds / 60 % 60, seconds % 60);
	for (const engine::Ref<engine::Label>* label : {&TimeText, &m_ExtraTimeText, &m_HurryUpTimeText})
	{
		(*label)->SetText(text);
	}
	return true;
}

void TimeScoreHUD::AnnounceTime(int inSeconds, bool inIsExtraTime)
{
	if (inSeconds <= LAST_MINUTE && !m_IsFXPlaying)
	{
		m_IsFXPlaying = true;
		if (!inIsExtraTime && inSeconds >= LATEST_ANNOUNCEMENT)
		{
			Say(ChatterType::OneMinLeft);
		}
	}
	else if (inSeconds <= LAST_HALF_MINUTE && !m_IsHurryUp)
	{
		// Extra time hides the notice, but it may still be shown afterwards.
		if (!inIsExtraTime)
		{
			m_IsHurryUp = true;
			StartTask(HurryUp());
		}
	}
	else if (inSeconds > LAST_MINUTE)
	{
		m_IsFXPlaying = false;
		m_IsHurryUp = false;
	}
}

engine::Task TimeScoreHUD::HurryUp()
{
	m_HurryUp->SetActive(true);
	engine::UiManager::Show(HURRY_UP);
	co_await ReadingSeconds(HURRY_UP_SECONDS);
	engine::UiManager::Hide(HURRY_UP);
}

// --- Extra time ---

void TimeScoreHUD::OnIsExtraTimeChange()
{
	HUDBase::OnIsExtraTimeChange();
	SwitchExtraTime();
}

void TimeScoreHUD::SwitchExtraTime()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	const bool isExtraTime = mode != nullptr && mode->IsExtraTime();
	m_HurryUp->SetActive(false);
	TimeText->Holder().SetActive(!isExtraTime);
	m_ExtraTime->SetActive(isExtraTime);
	ShowExtraTimePause();
	if (isExtraTime)
	{
		m_ExtraTimerFX->Play();
		Say(ChatterType::ExtraTime);
	}
}

engine::Task TimeScoreHUD::WaitForDrills()
{
	while (GameManager::CurrentGameMode() == nullptr || GameManager::CurrentGameMode()->ChosenDrills().empty())
	{
		co_await engine::NextFrame();
	}
	for (const engine::Ref<Drill>& drill : GameManager::CurrentGameMode()->ChosenDrills())
	{
		Listen(drill->OnDrillStateChanged, &TimeScoreHUD::OnDrillStateChanged);
	}
}

void TimeScoreHUD::OnDrillStateChanged(Drill&)
{
	ShowExtraTimePause();
}

// Extra time is paused while a drill is being jammed. Checked each time, because the last extra time may have ended
// like that.
void TimeScoreHUD::ShowExtraTimePause()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode == nullptr || !mode->IsExtraTime())
	{
		return;
	}
	const auto& drills = mode->ChosenDrills();
	const bool isJamming = std::any_of(drills.begin(), drills.end(), [](const engine::Ref<Drill>& inDrill) {
		return inDrill && inDrill->State() == Drill::DrillState::Jamming;
	});
	m_ExtraTimeText->Holder().SetActive(!isJamming);
	m_ExtraTimePause->SetActive(isJamming);
}

// --- Scores ---

void TimeScoreHUD::InitCurrentClientPlayerGameData()
{
	m_YourTeamScore->SetColor(IsPolice() ? ColorDefs::CopBlueLight : ColorDefs::HeisterRedLight);
	m_RivalTeamScore->SetColor(IsPolice() ? ColorDefs::HeisterRedLight : ColorDefs::CopBlueLight);
	SetMatchStats();
}

void TimeScoreHUD::SetMatchStats()
{
	const MatchStatsHolderClient* stats = MatchStatsHolderClient::Instance();
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (stats == nullptr || player == nullptr)
	{
		return;
	}
	const Side side = player->MultiplayerSide();
	if (side == Side::NoSide)
	{
		engine::Log::Error("TimeScoreHUD PlayerGameData.CurrentClient.MultiplayerSide == " +
		                   std::string(engine::EnumName(side)));
		return;
	}
	const bool isPolice = side == Side::SideBlue;
	m_YourTeamScore->SetText(std::to_string(isPolice ? stats->CopsTeam() : stats->HeistersTeam()));
	m_RivalTeamScore->SetText(std::to_string(isPolice ? stats->HeistersTeam() : stats->CopsTeam()));
}
