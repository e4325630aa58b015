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

// One drill of the match: what it is doing, and how long it still takes. Its mark in the world is steered from here.
class DrillStatusHUD final : public HUDBase
{
public:
	engine::Ref<TrackedObjectiveHUD> TrackedObjective;

	// In each frame; none while there is no such drill. A jammed player sees nothing of it.
	void UpdateDrill(const Drill* inDrill, bool inIsEcmJammed);
	void SetLetter(const std::string& inLetter);
	void HideLetter();

	Drill::DrillState DrillState() const { return m_DrillState; }
	void SetDrillState(Drill::DrillState inState);
	bool IsEcmJammed() const { return m_IsEcmJammed; }
	void SetIsEcmJammed(bool inIsJammed) { m_IsEcmJammed = inIsJammed; }

	// In extra time nobody places a drill any more, or repairs one.
	static bool IsTooLateFor(Drill::DrillState inState);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override { SetDrillState(Drill::DrillState::Initialize); }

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

	// --- The panel's pictures ---
	void SetIcons(Drill::DrillState inState);
	void SetNone();
	// With the frame, in place of all others.
	void ShowOnly(Part inPicture);
	Part PictureOf(Drill::DrillState inState) const;
	void SetOpenedBG();
	void HandleIsExtraTime();

	// --- The mark in the world and the safe ---
	void StartTrackedObjective(const Drill& inDrill);
	engine::Task SetTrackedObjective(engine::Ref<const Drill> inDrill, int inTaskID);
	void SetActiveTrackedObjective(const Drill& inDrill);
	void SetSafeStatus(const Drill& inDrill);
	void SetIconTrackedObjective(const Drill& inDrill);
	void ResetSafeStatus();
	void ClearTarget();

	static const std::array<Part, 11> PICTURES;

	// --- From the file: at most one of the pictures is shown ---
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
	engine::Ref<engine::Image> m_SliderDrilling; // bars by their fill
	engine::Ref<engine::Image> m_SliderJammed;
	engine::Ref<SafeStatusHUD> SafeStatus; // may be none

	// --- While playing ---
	engine::Color FrameColor{0.0f, 0.0f, 0.0f, 0.0f};
	Drill::DrillState m_DrillState = Drill::DrillState::Initialize;
	Drill::DrillDifficulty m_Difficulty = Drill::DrillDifficulty::None;
	int m_TaskID = 0;
	float m_TimeRemaining = 0.0f; // as written
	bool m_IsEcmJammed = false;
};
