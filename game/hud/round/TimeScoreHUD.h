#pragma once

#include "engine/maths/Shapes.h"
#include "game/hud/status/HUDBase.h"

namespace engine
{
class Label;
}

class Drill;
class ScreenEffect;

// Round timer and the scores of both sides. Announces the last minute and the last half minute. When the time has run
// out but drills are still working, the extra time is shown instead.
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
	// Returns false if there is no time to show.
	bool WriteClock();
	void AnnounceTime(int inSeconds, bool inIsExtraTime);
	engine::Task HurryUp();
	void SwitchExtraTime();
	engine::Task WaitForDrills();
	void OnDrillStateChanged(Drill&);
	void ShowExtraTimePause();
	void OnOnMatchStatsChanged() { SetMatchStats(); }
	void SetMatchStats();

	// --- Loaded from data ---
	engine::Ref<engine::Label> TimeText;
	engine::Ref<engine::SceneObject> m_ExtraTime; // instead of the clock
	engine::Ref<engine::Label> m_ExtraTimeText;
	engine::Ref<engine::SceneObject> m_ExtraTimePause; // shown while a drill is being jammed
	engine::Ref<ScreenEffect> m_ExtraTimerFX;
	engine::Ref<engine::SceneObject> m_HurryUp;
	engine::Ref<engine::Label> m_HurryUpTimeText;
	engine::Ref<engine::Label> m_YourTeamScore;
	engine::Ref<engine::Label> m_RivalTeamScore;

	// --- Current state ---
	engine::Color m_Color;      // normal colour of the clock
	bool m_IsFXPlaying = false; // the last minute of this round was announced
	bool m_IsHurryUp = false;
};
