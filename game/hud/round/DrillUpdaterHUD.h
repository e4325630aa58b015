#pragma once

#include "engine/core/Component.h"

class Drill;
class DrillStatusHUD;
class TrackedHintHUD;
class TrackedObjectiveHUD;

// Tells each panel which drill is its own, and points the hint at the drill that the player has come to.
class DrillUpdaterHUD final : public engine::Component
{
public:
	// The player at this machine is jammed.
	bool IsECMJammed() const { return m_IsECMJammed; }
	void SetIsECMJammed(bool inIsJammed) { m_IsECMJammed = inIsJammed; }

	// Points the hint at the drill that is nearest to the player's eyes.
	void UpdateDrillHint();

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleUpdate() override { OnDrillProgress(); }

private:
	void OnDrillProgress();
	void UpdateDrill(std::size_t inIndex, DrillStatusHUD& outPanel) const;
	engine::Task SetUpDrillsForHints();
	void OnRangeChange(Drill& inDrill, bool inIsInRange);
	void OnDrillStateChanged(Drill& inDrill);

	engine::Ref<DrillStatusHUD> DrillPremium;
	engine::Ref<DrillStatusHUD> Drill1;
	engine::Ref<DrillStatusHUD> Drill2;
	engine::Ref<TrackedObjectiveHUD> TrackedObjectivePremium;
	engine::Ref<TrackedObjectiveHUD> TrackedObjective1;
	engine::Ref<TrackedObjectiveHUD> TrackedObjective2;
	engine::Ref<TrackedHintHUD> m_TrackedHintHUD;

	engine::Ref<Drill> m_HintDrill;
	bool m_IsECMJammed = false;
};
