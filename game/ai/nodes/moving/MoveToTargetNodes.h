#pragma once

#include "game/ai/nodes/HumanNodes.h"

// Wants to close in on an enemy who is out of sight or far away. Gives way to the fight when close.
class DesireMoveToTarget : public HumanDesire
{
public:
	DesireMoveToTarget(int inDesireValue, int inDesireValueWhileMoving, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityWhileMoving(inDesireValueWhileMoving)
	{
	}

	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

protected:
	virtual void MoveToStop();
	// Checks the target's position if inMemory is null.
	bool IsBrainCloseToAnySafe(const HumanMemory* inMemory, float inDistance, bool inOnlyPremium) const;

	int m_Desirability;
	int m_DesirabilityWhileMoving;

private:
	bool CanMoveToTarget();
	bool IsInSight(const HumanMemory& inEnemy);
	void ScheduleNextMoves();

	int m_RaycastCounter = 0;
	bool m_PreviousRaycastResult = false;
};

class BehaviorMoveToTarget : public HumanBehavior
{
public:
	explicit BehaviorMoveToTarget(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnTick(float inBrainDeltaTime) override;

protected:
	virtual void SetMovePosition(const HumanMemory* inEnemy);
};
