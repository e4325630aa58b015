#pragma once

#include "game/ai/nodes/combat/ShootNodes.h"

// Makes a sentry gun shoot while its squad has assigned a target, until the round is over.
class DesireSentryGunAttackShoot final : public HumanDesire
{
public:
	DesireSentryGunAttackShoot(int inDesireValue, int inDesireValueWhileAttacking, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityAttacking(inDesireValueWhileAttacking)
	{
	}

	void OnTick(float inBrainDeltaTime) override;
	void OnDesireLost() override;

private:
	int m_Desirability;
	int m_DesirabilityAttacking;
};

// Aims at the nearest visible enemy.
class BehaviorSentryGunAttackShootRandomly final : public HumanBehavior
{
public:
	explicit BehaviorSentryGunAttackShootRandomly(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	BehaviorSoldierAttackShoot::Target GetTarget();
	BasicBrain* GetNotObstructedBrain();

	TeamAIManager::DistanceList m_CachedResult;
};

// Holds its fire and has no look target.
class BehaviorSentryGunIdle final : public HumanBehavior
{
public:
	explicit BehaviorSentryGunIdle(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnTick(float inBrainDeltaTime) override;
};
