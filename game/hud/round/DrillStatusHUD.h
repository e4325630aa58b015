#pragma once

#include "engine/maths/Shapes.h"
#include "game/hud/status/HUDBase.h"
#include "game/match/heist/Drill.h"

#include <array>
#include <string>

namespace engine
{
class Image;
class Label;
} // namespace engine

class SafeStatusHUD;
class TrackedObjectiveHUD;

// Panel for one drill of the match: its state and remaining time. Also controls the drill's objective marker.
class DrillStatusHUD final : public HUDBase
{
public:
	engine::Ref<TrackedObjectiveHUD> TrackedObjective;

	// Call it in each frame, with nullptr while there is no such drill. If the player is jammed, the panel is empty.
	void UpdateDrill(const Drill* inDrill, bool inIsEcmJammed);
	void SetLetter(const std::string& inLetter);
	void HideLetter();

	Drill::DrillState DrillState() const { return m_DrillState; }
	void SetDrillState(Drill::DrillState inState);

	// Whether a drill in that state can't be placed or repaired any more, because it is extra time.
	static bool IsTooLateFor(Drill::DrillState inState);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override { SetDrillState(Drill::DrillState::Initialize); }

	// --- Not called yet ---
	bool IsEcmJammed() const { return m_IsEcmJammed; }
	void SetIsEcmJammed(bool inIsJammed) { m_IsEcmJammed = inIsJammed; }

protected:
	void InitCurrentClientPlayerGameData() override;
	void OnIsExtraTimeChange() override { HandleIsExtraTime(); }

private:
	using State = Drill::DrillState;
	using Difficulty = Drill::DrillDifficulty;
	using Part = engine::Ref<engine::SceneObject> DrillStatusHUD::*;

	void CheckDifficulty(const Drill& inDrill);
	void CheckState(const Drill& inDrill, bool inIsEcmJammed);
	void CheckColor(const Drill& inDrill);
	void SetColors();
	void SetProgress(float inNormalized, float inTimeRemaining);

	// --- Icons of the panel ---
	void SetIcons(Drill::DrillState inState);
	void SetNone();
	// Hides all other icons and shows the frame.
	void ShowOnly(Part inPicture);
	Part IconOf(Drill::DrillState inState) const;
	void SetOpenedBG();
	void HandleIsExtraTime();

	// --- Objective marker and safe ---
	void StartTrackedObjective(const Drill& inDrill);
	engine::Task SetTrackedObjective(engine::Ref<const Drill> inDrill, int inTaskID);
	void SetActiveTrackedObjective(const Drill& inDrill);
	void SetSafeStatus(const Drill& inDrill);
	void SetIconTrackedObjective(const Drill& inDrill);
	void ResetSafeStatus();
	void ClearTarget();

	static const std::array<Part, 11> ICONS;

	// --- Loaded from data; at most one of the icons is shown ---
	engine::Ref<engine::SceneObject> Inactive;
	engine::Ref<engine::SceneObject> m_InactiveHeister;
	engine::Ref<engine::SceneObject> m_InactiveCop;
	engine::Ref<engine::SceneObject> m_Placing;
	engine::Ref<engine::SceneObject> Drilling;
	engine::Ref<engine::SceneObject> m_Jamming;
	engine::Ref<engine::SceneObject> Jammed;
	engine::Ref<engine::SceneObject> Opened;
	engine::Ref<engine::SceneObject> OpenedSmall;
	engine::Ref<engine::SceneObject> OpenedBig;
	engine::Ref<engine::SceneObject> m_Blocked;
	engine::Ref<engine::SceneObject> m_OpenedSmallHeisterBg;
	engine::Ref<engine::SceneObject> m_OpenedSmallCopBg;
	engine::Ref<engine::SceneObject> m_OpenedBigHeisterBg;
	engine::Ref<engine::SceneObject> m_OpenedBigCopBg;
	engine::Ref<engine::Label> m_LetterText;
	engine::Ref<engine::Image> Frame;
	engine::Ref<engine::Image> m_DrillIcon;
	engine::Ref<engine::Image> m_ShieldIcon;
	engine::Ref<engine::Image> m_PlacingIcon;
	engine::Ref<engine::Image> m_JammingIcon;
	engine::Ref<engine::Image> m_BlockedIcon;
	engine::Ref<engine::Label> DrillTime;
	engine::Ref<engine::Image> m_SliderDrilling; // progress bars
	engine::Ref<engine::Image> m_SliderJammed;
	engine::Ref<SafeStatusHUD> SafeStatus; // optional; our panel has none

	// --- Current state ---
	engine::Color FrameColor{0.0f, 0.0f, 0.0f, 0.0f};
	Drill::DrillState m_DrillState = Drill::DrillState::Initialize;
	Drill::DrillDifficulty m_Difficulty = Drill::DrillDifficulty::None;
	int m_TaskID = 0;
	float m_TimeRemaining = 0.0f; // in the last frame
	bool m_IsEcmJammed = false;
};
