#pragma once

#include "game/ai/nodes/HumanNodes.h"

// Behaviour nodes for melee attacks. The game's own brain manager doesn't register them.

// General melee attack of a body with two arms, which may also lie prone.
class DesireAttackMelee : public HumanDesire
{
public:
	DesireAttackMelee(int inDesireValue, int inDesireValueWhileAttacking, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityAttacking(inDesireValueWhileAttacking)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

protected:
	virtual bool CanAttack() const;
	bool IsAttacking() const;

	int m_Desirability;
	int m_DesirabilityAttacking;
};

// Chooses side and power of each strike at random, as far as its arms allow.
class BehaviorAttackMelee final : public HumanBehavior
{
public:
	BehaviorAttackMelee(bool inIsCenterAllowed, bool inIsOnlyHeavy, BaseMemory& inMemory)
	    : HumanBehavior(inMemory), m_AttackCenterAllowedFromConfiguration(inIsCenterAllowed),
	      m_AttackOnlyHeavy(inIsOnlyHeavy)
	{
	}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

	// Returns the other side if that arm is destroyed.
	static EnemyDefs::AttackSide ValidateSide(const HumanResources& inResources, EnemyDefs::AttackSide inSide);

private:
	void RandomizeAttack();
	bool IsFacing(const BasicBrain& inTarget);

	bool m_AttackCenterAllowedFromConfiguration;
	bool m_AttackOnlyHeavy;
	bool m_LocalCanAttackCenter = false; // the enemy was straight ahead
};

// Melee attack of a soldier. Lasts at least a second.
class DesireSoldierAttackMelee final : public DesireAttackMelee
{
public:
	using DesireAttackMelee::DesireAttackMelee;

	void OnDesireWin() override;
	void OnTick(float inBrainDeltaTime) override;

protected:
	bool CanAttack() const override;

private:
	double m_HoldDesirabilityTimeStamp = 0.0;
};

// Hits with the weapon, kicks, or strikes down at a lying enemy.
class BehaviorSoldierAttackMelee final : public HumanBehavior
{
public:
	explicit BehaviorSoldierAttackMelee(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	EnemyDefs::AttackPower ChooseAttack(const BasicBrain& inTarget) const;

	EnemyDefs::AttackPower m_AttackPower = EnemyDefs::AttackPower::SoldierWeapon; // for an enemy straight ahead
};
