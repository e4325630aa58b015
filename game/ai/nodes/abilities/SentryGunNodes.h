#pragma once

#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/HumanNodes.h"

// A sentry gun shoots whenever its squad has a target, until the round is over.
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

// Chooses whom it aims at: the nearest enemy that it sees.
class BehaviorSentryGunAttackShootRandomly final : public HumanBehavior
{
public:
	explicit BehaviorSentryGunAttackShootRandomly(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnActivate() override;
	void OnDeactivate() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	struct Target
	{
		BasicBrain* Brain = nullptr;
		bool IsObstructed = true;
		bool IsFar = true;
	};

	Target GetTarget();
	BasicBrain* GetNotObstructedBrain();

	TeamAIManager::DistanceList m_CachedResult;
};

// Holds its fire and looks at nobody.
class BehaviorSentryGunIdle final : public HumanBehavior
{
public:
	explicit BehaviorSentryGunIdle(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnTick(float inBrainDeltaTime) override;
};
