#pragma once

#include "game/ai/nodes/HumanNodes.h"
#include "game/defs/weapons/WeaponDefs.h"

class ObjectThrower3PV;

// Wants to throw the character's throwable if that will hit the enemy and no teammate.
class DesireThrowGrenade final : public HumanDesire
{
public:
	DesireThrowGrenade(int inDesireValue, int inDesireValueWhileThrowing, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityInAction(inDesireValueWhileThrowing)
	{
	}

	void OnActivate() override;
	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	void FindThrowable();
	bool HasGrenade() const;
	int Evaluate();
	bool IsTooCloseForGrenade(const HumanMemory& inEnemy);
	bool AreFriendliesEndangered(const HumanMemory& inEnemy);
	bool IsMovementInDirectionOfEnemy(const HumanMemory& inEnemy) const;
	bool IsTrajectoryClear(const HumanMemory& inEnemy) const;

	int m_Desirability;
	int m_DesirabilityInAction;
	double m_HoldInActionDesirabilityTimeStamp = -1.0;
	double m_AvailableTimeStamp = -1.0;
	engine::Ref<ObjectThrower3PV> m_Thrower;
	WeaponDefs::WeaponID m_WeaponID{}; // what it throws, once that is known
	std::vector<DistanceInfo> m_CloseFriendlies;
};

// Stands, turns to where the enemy was and throws.
class BehaviorThrowGrenade final : public HumanBehavior
{
public:
	explicit BehaviorThrowGrenade(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	enum class ActionPhase
	{
		PhaseTurnAtTarget = 0,
		PhaseThrowAtTarget = 1,
		PhaseFinished = 2,
		PhaseStopThrowing = 3
	};

	bool ObtainLock();
	void TurnAtTarget();

	double m_StopActionTimeStamp = 0.0;
	engine::Vector3 m_TargetPosition;
	ActionPhase m_ActionActionPhase = ActionPhase::PhaseTurnAtTarget;
};
