#pragma once

#include "engine/core/Component.h"

class Drill;
class DrillStatusHUD;
class TrackedHintHUD;
class TrackedObjectiveHUD;

// Assigns the drills of the match to their panels, and the hint to the drill that the player has come to.
class DrillUpdaterHUD final : public engine::Component
{
public:
	// Whether an enemy's jammer affects the local player.
	bool IsECMJammed() const { return m_IsECMJammed; }
	void SetIsECMJammed(bool inIsJammed) { m_IsECMJammed = inIsJammed; }

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleUpdate() override { OnDrillProgress(); }

	// --- Not called yet ---
	// Assigns the hint to the drill that is nearest to the player's camera.
	void UpdateDrillHint();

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
