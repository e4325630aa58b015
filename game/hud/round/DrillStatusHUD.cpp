/*
 * Shows the state of a drill on a HUD panel and keeps its objective marker and safe display in
 * step. UpdateDrill compares the drill with the cached difficulty, state, jamming flag and color,
 * and redoes just what has changed, while progress is passed on at every call with a drill. A
 * state change picks the icon, then starts a task that waits for the local player's data before it
 * sets the marker and the safe. Without a drill the panel goes to Disabled. In extra time, a drill
 * still waiting for heisters is shown as blocked.
 */
#include "game/hud/round/DrillStatusHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/GameMode.h"
#include "game/hud/markers/TrackedObjectiveHUD.h"
#include "game/hud/round/SafeStatusHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include <cmath>

using GameDefs::GameMode;
namespace
{

const engine::Registration<DrillStatusHUD> DRILL_STATUS_REGISTRATION("DrillStatusHUD");

constexpr float MAX_SECONDS = 1000.0f;
const engine::Vector3 AT_ITS_BODY(0.0f, 0.95f, 0.0f); // where players look to use it

// Whether the drill takes part in the match and its safe is still closed.
bool IsAtStake(Drill::DrillState inState)
{
	using State = Drill::DrillState;
	// Jamming and Jammed still count, so a stopped drill keeps its marker.
	return inState != State::Initialize && inState != State::Finished && inState != State::Disabled;
}

} // namespace

// SetNone goes through this list to hide the icons, so an icon missing from it would stay visible
// beside the next one. Inactive and Opened are hidden too, though IconOf never returns them.
const std::array<DrillStatusHUD::Part, 11> DrillStatusHUD::ICONS = {
    &DrillStatusHUD::Inactive,      &DrillStatusHUD::m_InactiveHeister,
    &DrillStatusHUD::m_InactiveCop, &DrillStatusHUD::m_Placing,
    &DrillStatusHUD::Drilling,      &DrillStatusHUD::m_Jamming,
    &DrillStatusHUD::Jammed,        &DrillStatusHUD::Opened,
    &DrillStatusHUD::OpenedSmall,   &DrillStatusHUD::OpenedBig,
    &DrillStatusHUD::m_Blocked};

void DrillStatusHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("Inactive", &DrillStatusHUD::Inactive);
	outType.Field("m_InactiveHeister", &DrillStatusHUD::m_InactiveHeister);
	outType.Field("m_InactiveCop", &DrillStatusHUD::m_InactiveCop);
	outType.Field("m_Placing", &DrillStatusHUD::m_Placing);
	outType.Field("Drilling", &DrillStatusHUD::Drilling);
	outType.Field("m_Jamming", &DrillStatusHUD::m_Jamming);
	outType.Field("Jammed", &DrillStatusHUD::Jammed);
	outType.Field("Opened", &DrillStatusHUD::Opened);
	outType.Field("OpenedSmall", &DrillStatusHUD::OpenedSmall);
	outType.Field("OpenedBig", &DrillStatusHUD::OpenedBig);
	outType.Field("m_Blocked", &DrillStatusHUD::m_Blocked);
	outType.Field("m_OpenedSmallHeisterBg", &DrillStatusHUD::m_OpenedSmallHeisterBg);
	outType.Field("m_OpenedSmallCopBg", &DrillStatusHUD::m_OpenedSmallCopBg);
	outType.Field("m_OpenedBigHeisterBg", &DrillStatusHUD::m_OpenedBigHeisterBg);
	outType.Field("m_OpenedBigCopBg", &DrillStatusHUD::m_OpenedBigCopBg);
	outType.Field("m_LetterText", &DrillStatusHUD::m_LetterText);
	outType.Field("Frame", &DrillStatusHUD::Frame);
	outType.Field("m_DrillIcon", &DrillStatusHUD::m_DrillIcon);
	outType.Field("m_ShieldIcon", &DrillStatusHUD::m_ShieldIcon);
	outType.Field("m_PlacingIcon", &DrillStatusHUD::m_PlacingIcon);
	outType.Field("m_JammingIcon", &DrillStatusHUD::m_JammingIcon);
	outType.Field("m_BlockedIcon", &DrillStatusHUD::m_BlockedIcon);
	outType.Field("DrillTime", &DrillStatusHUD::DrillTime);
	outType.Field("m_SliderDrilling", &DrillStatusHUD::m_SliderDrilling);
	outType.Field("m_SliderJammed", &DrillStatusHUD::m_SliderJammed);
	outType.Field("SafeStatus", &DrillStatusHUD::SafeStatus);
}

void DrillStatusHUD::InitCurrentClientPlayerGameData()
{
	// The icon for Waiting and the backgrounds of opened safes depend on the player's side, so
	// both are set again when the player's data is set up.
	SetIcons(m_DrillState);
	SetOpenedBG();
}

void DrillStatusHUD::SetDrillState(State inState)
{
	m_DrillState = inState;
	SetIcons(inState);
}

void DrillStatusHUD::SetLetter(const std::string& inLetter)
{
	m_LetterText->SetText(inLetter);
	TrackedObjective->SetLetter(inLetter);
}

void DrillStatusHUD::HideLetter()
{
	m_LetterText->Holder().SetActive(false);
}

// --- Update ---

void DrillStatusHUD::UpdateDrill(const Drill* inDrill, bool inIsEcmJammed)
{
	if (inDrill != nullptr)
	{
		Holder().SetActive(true);
		// Difficulty goes first, because CheckState may pick the Finished icon, which is big or
		// small by m_Difficulty.
		CheckDifficulty(*inDrill);
		CheckState(*inDrill, inIsEcmJammed);
		CheckColor(*inDrill);
		SetProgress(inDrill->NormalizedTime(), inDrill->RemainingTime());
	}
	else if (Holder().IsActiveSelf() && m_DrillState != State::Disabled)
	{
		// Storing Disabled makes the test above fail next time, so the clearing happens once and
		// not in each frame without a drill.
		SetDrillState(State::Disabled);
		ResetSafeStatus();
	}
}

void DrillStatusHUD::CheckDifficulty(const Drill& inDrill)
{
	if (inDrill.Difficulty() != m_Difficulty)
	{
		m_Difficulty = inDrill.Difficulty();
		// The marker and the safe display differ for premium safes, so they are set up again even
		// if the state stays the same.
		StartTrackedObjective(inDrill);
	}
}

void DrillStatusHUD::CheckState(const Drill& inDrill, bool inIsEcmJammed)
{
	if (inDrill.State() == m_DrillState && inIsEcmJammed == m_IsEcmJammed)
	{
		return;
	}
	// Stored before SetDrillState, because SetIcons reads the flag to decide whether to blank the
	// panel.
	m_IsEcmJammed = inIsEcmJammed;
	SetDrillState(inDrill.State());
	if (m_DrillState == State::Initialize || m_DrillState == State::Disabled)
	{
		// Clears the marker and the safe at once, as the task started below may have to wait for
		// the player's data.
		ResetSafeStatus();
	}
	if (Holder().IsActive())
	{
		StartTrackedObjective(inDrill);
	}
	// Comes last, as it replaces the icon that SetDrillState has just chosen.
	HandleIsExtraTime();
}

void DrillStatusHUD::CheckColor(const Drill& inDrill)
{
	const engine::Color color = inDrill.DifficultyColor();
	if (!(color == FrameColor))
	{
		FrameColor = color;
		SetColors();
	}
}

void DrillStatusHUD::SetColors()
{
	for (const engine::Ref<engine::Image>* image :
	     {&Frame, &m_DrillIcon, &m_ShieldIcon, &m_PlacingIcon, &m_JammingIcon, &m_BlockedIcon})
	{
		(*image)->SetColor(FrameColor);
	}
	m_LetterText->SetColor(FrameColor);
}

void DrillStatusHUD::SetProgress(float inNormalized, float inTimeRemaining)
{
	m_SliderDrilling->SetFillAmount(inNormalized);
	m_SliderJammed->SetFillAmount(inNormalized);
	// The time changes in each frame, but its text only once a second. A drill that never finishes shows no time.
	if (std::ceil(inTimeRemaining) != std::ceil(m_TimeRemaining) && inTimeRemaining < MAX_SECONDS)
	{
		// At 12.4 the text says 13 and stays so at 12.1, and at 11.9 it becomes 12. From 1000
		// seconds on the old text is left alone, which also keeps huge values out of the cast to
		// int.
		DrillTime->SetText(HUDTexts::Fill("HUD_SECONDS", std::to_string(static_cast<int>(std::ceil(inTimeRemaining)))));
	}
	m_TimeRemaining = inTimeRemaining;
	// Jamming empties the marker's progress, while the sliders above keep the real value.
	TrackedObjective->SetProgress(m_IsEcmJammed ? 0.0f : inNormalized);
}

// --- Icons of the panel ---

void DrillStatusHUD::SetIcons(State inState)
{
	if (m_IsEcmJammed)
	{
		// ECM jamming hides the letter, icon and frame whatever the state. When the flag clears,
		// CheckState leads here again and the icon is picked anew.
		HideLetter();
		SetNone();
		return;
	}
	if (!GameMode::IsTutorial())
	{
		m_LetterText->Holder().SetActive(true);
	}
	if (const Part picture = IconOf(inState))
	{
		ShowOnly(picture);
	}
	else
	{
		SetNone();
	}
	const GameModeBase* mode = GameManager::CurrentGameMode();
	const bool isLastOfTutorial =
	    GameMode::IsTutorial() && mode != nullptr && mode->GameState() == GameModeBase::GameModeState::RoundTwo;
	if (inState == State::Drilling && isLastOfTutorial)
	{
		DrillTime->Holder().SetActive(false);
	}
}

DrillStatusHUD::Part DrillStatusHUD::IconOf(State inState) const
{
	switch (inState)
	{
	case State::Waiting:
		return IsPolice() ? &DrillStatusHUD::m_InactiveCop : &DrillStatusHUD::m_InactiveHeister;
	case State::Placing:
		return &DrillStatusHUD::m_Placing;
	case State::Drilling:
		return &DrillStatusHUD::Drilling;
	case State::Jamming:
		return &DrillStatusHUD::m_Jamming;
	case State::Jammed:
		return &DrillStatusHUD::Jammed;
	case State::Finished:
		return m_Difficulty == Difficulty::Premium ? &DrillStatusHUD::OpenedBig : &DrillStatusHUD::OpenedSmall;
	default:
		// Initialize and Disabled end here, and SetIcons then hides the icons and the frame.
		return nullptr;
	}
}

void DrillStatusHUD::SetNone()
{
	for (const Part picture : ICONS)
	{
		// An icon that isn't set is skipped here, but ShowOnly needs the one it is given.
		if (this->*picture)
		{
			(this->*picture)->SetActive(false);
		}
	}
	Frame->Holder().SetActive(false);
}

void DrillStatusHUD::ShowOnly(Part inPicture)
{
	SetNone();
	(this->*inPicture)->SetActive(true);
	Frame->Holder().SetActive(true);
}

void DrillStatusHUD::SetOpenedBG()
{
	const bool isPolice = IsPolice();
	m_OpenedSmallCopBg->SetActive(isPolice);
	m_OpenedBigCopBg->SetActive(isPolice);
	m_OpenedSmallHeisterBg->SetActive(!isPolice);
	m_OpenedBigHeisterBg->SetActive(!isPolice);
}

bool DrillStatusHUD::IsTooLateFor(State inState)
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return mode != nullptr && mode->IsExtraTime() &&
	       (inState == State::Initialize || Drill::IsWaitingForHeisters(inState));
}

void DrillStatusHUD::HandleIsExtraTime()
{
	// While jammed, SetIcons has blanked the panel and ShowOnly would bring it back. When jamming
	// ends, CheckState sees the changed flag and comes here again.
	if (IsTooLateFor(m_DrillState) && !m_IsEcmJammed)
	{
		ShowOnly(&DrillStatusHUD::m_Blocked);
		ClearTarget();
	}
}

// --- Objective marker and safe ---

void DrillStatusHUD::StartTrackedObjective(const Drill& inDrill)
{
	// A new number makes older waiting tasks out of date. If tasks 4 and 5 wait together, 4 finds
	// m_TaskID at 5 and does nothing.
	StartTask(SetTrackedObjective(inDrill, ++m_TaskID));
}

// The reference is taken by value so that it lives in the coroutine across the waits. The drill
// can be gone by then, hence the test after the loop.
engine::Task DrillStatusHUD::SetTrackedObjective(engine::Ref<const Drill> inDrill, int inTaskID)
{
	while (PlayerGameData::CurrentClient() == nullptr)
	{
		co_await engine::NextFrame();
	}
	if (inTaskID == m_TaskID && inDrill)
	{
		SetActiveTrackedObjective(*inDrill);
		SetSafeStatus(*inDrill);
		SetIconTrackedObjective(*inDrill);
	}
}

void DrillStatusHUD::SetActiveTrackedObjective(const Drill& inDrill)
{
	if (IsAtStake(m_DrillState))
	{
		TrackedObjective->SetTarget(&inDrill.Holder(), inDrill.DifficultyColor(), AT_ITS_BODY);
	}
	else
	{
		ClearTarget();
	}
}

void DrillStatusHUD::SetSafeStatus(const Drill& inDrill)
{
	if (!SafeStatus)
	{
		return;
	}
	if (m_DrillState == State::Initialize || m_DrillState == State::Disabled)
	{
		SafeStatus->SetNone();
		return;
	}
	SafeStatus->Init(inDrill.Vault(), inDrill.DifficultyColor());
	m_Difficulty == Difficulty::Premium ? SafeStatus->SetPremiumSafe() : SafeStatus->SetStandardSafe();
}

void DrillStatusHUD::SetIconTrackedObjective(const Drill& inDrill)
{
	TrackedObjectiveHUD& mark = *TrackedObjective;
	// A jammed drill is marked like a waiting one: a shield for police, the safe for heisters.
	const State state = m_IsEcmJammed ? State::Waiting : m_DrillState;
	const bool isPolice = IsPolice();
	const auto showSafe = [&] {
		inDrill.Difficulty() == Difficulty::Premium ? mark.SetPremiumSafe() : mark.SetStandardSafe();
	};
	switch (state)
	{
	case State::Initialize:
	case State::Waiting:
		isPolice ? mark.SetShield() : showSafe();
		break;
	case State::Placing:
		isPolice ? mark.SetSignal() : showSafe();
		break;
	case State::Drilling:
		isPolice ? mark.SetSignal() : mark.SetDrill();
		break;
	case State::Jamming:
		mark.SetSignal();
		break;
	case State::Jammed:
		isPolice ? mark.SetShield() : mark.SetStoppedDrill();
		break;
	default:
		// Finished and Disabled have had their target cleared by SetActiveTrackedObjective, so the
		// old icon can stay.
		break;
	}
}

void DrillStatusHUD::ResetSafeStatus()
{
	ClearTarget();
	if (SafeStatus)
	{
		SafeStatus->SetNone();
	}
}

void DrillStatusHUD::ClearTarget()
{
	// Not set before the first frame.
	if (TrackedObjective)
	{
		TrackedObjective->SetTarget(nullptr, WHITE);
	}
}
