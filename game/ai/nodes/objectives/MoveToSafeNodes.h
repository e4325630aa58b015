#pragma once

#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/match/heist/Drill.h"

// Chooses the safe that the character works on, and wants to go there.
class DesireMoveToSafe final : public HumanDesire
{
public:
	DesireMoveToSafe(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue) {}

	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	using Drills = std::vector<Drill*>;

	bool CanMoveToSafe();
	void HandleSafeSelectionAndDesirability(const Drills& inChosen);
	// Returns the drills where this side has something to do and no teammate is near.
	Drills GetPreferredDrills(const Drills& inChosen) const;
	bool IsTeammateCloser(const Drill& inDrill) const;
	Drills FilterDrillsByDirectionToEnemy(const Drills& inDrills) const;
	void HandleInitialCase(const Drills& inChosen);
	void HandleNormalCase(const Drills& inChosen);
	void AssignRandomDrill(Drills inDrills);
	void Choose(Drill& inDrill);

	int m_Desirability;
	engine::Ref<Drill> m_PreviouslyChosenDrill;
	double m_DrillAssignedTimestamp = -1.0;
	AIUtils::RookieThrottle m_RookieThrottle;
	bool m_AllSafesDrilledStateReported = false;
};

// Runs to a drill, and looks at it on the last steps.
class BehaviorGoToSafe : public HumanBehavior
{
public:
	explicit BehaviorGoToSafe(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;

protected:
	void LookAhead(const Drill& inDrill);
};

class BehaviorMoveToSafe final : public BehaviorGoToSafe
{
public:
	using BehaviorGoToSafe::BehaviorGoToSafe;

	void OnTick(float inBrainDeltaTime) override;
};
