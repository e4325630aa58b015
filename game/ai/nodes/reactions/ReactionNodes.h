#pragma once

#include "game/ai/nodes/HumanNodes.h"

// Interrupts the character's objective to fight enemies who come close or attack. Once all safes are drilled, and in
// matches of beginners, it fights any enemy.
class DesireBattle final : public HumanDesire
{
public:
	DesireBattle(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue) {}

	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	bool WantsToFight() const;
	bool IsUnderFireFrom(float inDistance) const;
	bool AreAllSafesDrilled() const;

	int m_Desirability;
	bool m_IsFighting = false;
};

// Active while the character is taking hits, unless one of the two values is 0.
class DesireHitReaction final : public HumanDesire
{
public:
	DesireHitReaction(int inDesireValue, int inDesireValueWhileReaction, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValueWhileReaction != 0 ? inDesireValue : 0)
	{
	}

	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
};

// Stands still while it is being hit.
class BehaviorHitReaction final : public HumanBehavior
{
public:
	explicit BehaviorHitReaction(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnTick(float inBrainDeltaTime) override;
};

// Active while a flash blinds the character.
class DesireFlashReaction final : public HumanDesire
{
public:
	DesireFlashReaction(int inDesireValue, int inDesireValueWhileReacting, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_Desirability(inDesireValue), m_DesirabilityWhileActive(inDesireValueWhileReacting)
	{
	}

	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
	int m_DesirabilityWhileActive;
};

// Turns its back to the flash and staggers away from it.
class BehaviorFlashReaction final : public HumanBehavior
{
public:
	explicit BehaviorFlashReaction(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnTick(float inBrainDeltaTime) override;

private:
	std::vector<engine::Vector3> GetPositionsAround() const;
};

class DesireDeath final : public HumanDesire
{
public:
	DesireDeath(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue) {}

	void OnDesireWin() override;
	void OnTick(float inBrainDeltaTime) override;

private:
	int m_Desirability;
};

// Ends the Bulldozer ability if the character has died with it.
class BehaviorDeath final : public HumanBehavior
{
public:
	explicit BehaviorDeath(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnTick(float inBrainDeltaTime) override;
};

class DesireRagdoll final : public HumanDesire
{
public:
	DesireRagdoll(int inDesireValue, BaseMemory& inMemory) : HumanDesire(inMemory), m_Desirability(inDesireValue) {}

	void OnTick(float) override { m_ActualDesirability = m_HumanMemory.Status.IsInRagdoll ? m_Desirability : 0; }

private:
	int m_Desirability;
};

// Behaviour that does nothing, for desires that only hold back others.
class BehaviorEmpty final : public BehaviorNode
{
};
