#pragma once

#include "engine/maths/Shapes.h"
#include "game/hud/status/HUDBase.h"

namespace engine
{
class Label;
}

class Drill;
class ScreenEffect;

// The round's clock and both sides' scores. Its last minute and its last half minute are called out; when it has run
// out and drills are still at work, the extra time stands in its place.
class TimeScoreHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override;
	void OnIsExtraTimeChange() override;
	void OnSecondsLeftChange() override;

private:
	// False when there is none to show.
	bool WriteClock();
	void CallTime(int inSeconds, bool inIsExtraTime);
	engine::Task HurryUp();
	void SwitchExtraTime();
	engine::Task WaitForDrills();
	void OnDrillStateChanged(Drill&);
	void ShowWhyItStands();
	void OnOnMatchStatsChanged() { SetMatchStats(); }
	void SetMatchStats();

	// --- From the file ---
	engine::Ref<engine::Label> TimeText;
	engine::Ref<engine::SceneObject> m_ExtraTime; // instead of the clock
	engine::Ref<engine::Label> m_ExtraTimeText;
	engine::Ref<engine::SceneObject> m_ExtraTimePause; // while a drill is being jammed
	engine::Ref<ScreenEffect> m_ExtraTimerFX;
	engine::Ref<engine::SceneObject> m_HurryUp;
	engine::Ref<engine::Label> m_HurryUpTimeText;
	engine::Ref<engine::Label> m_YourTeamScore;
	engine::Ref<engine::Label> m_RivalTeamScore;

	// --- While playing ---
	engine::Color m_Color;      // of the clock, as the file has it
	bool m_IsFXPlaying = false; // the last minute was called out in this round
	bool m_IsHurryUp = false;
};
