#pragma once

#include "game/ai/nodes/HumanNodes.h"
#include "game/defs/abilities/AbilityType.h"

class AbilityHint;
class AbilityHintList;
class AbilityWrapper;

// Wants to use the one ability that the character has; desires for other abilities keep still, so that one tree can
// hold them all. A plain one wants it as soon as it can be had.
class DesireUseAbility : public HumanDesire
{
public:
	DesireUseAbility(::AbilityType inAbility, int inDesireValue, BaseMemory& inMemory)
	    : HumanDesire(inMemory), m_AbilityType(inAbility), m_Desirability(inDesireValue)
	{
	}

	void OnTick(float inBrainDeltaTime) override;
	void OnDesireLost() override;

protected:
	// Asked only while the ability could be used.
	virtual bool IsWorthIt() { return true; }

	bool IsEnemyClose() const;
	// None without a manager, or when others stand at all that are near.
	AbilityHint* FindHint(float inRadius) const;
	AbilityWrapper* Ability() const;

	const ::AbilityType m_AbilityType;
	double m_LastHintBasedAbilityLossTimestamp = -1.0; // game time

private:
	bool IsAbilityAvailable() const;

	int m_Desirability;
};

// A shot that heals, for the hurt.
class DesireUseMedishotAbility final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;
};

// Heavy armour, when it comes to fighting.
class DesireUseHeavyAbility final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override { return IsEnemyClose(); }
};

// A jammer now and then in a fight, unless one works already.
class DesireUseECMJammerAbility final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;

private:
	bool IsECMJammerAlreadyUsed() const;
};

// Ammunition for its side, some time after it could be had.
class DesireUseAmmoDropAbility final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;
};

// A gun or a mine where the level says so, when the character comes by.
class DesireUseAbilityPassively final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;
};

// The same, but it goes there.
class DesireUseAbilityActively final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;

private:
	bool ChangeHint(AbilityHint& inHint);
	void ForgetTakenHint();

	double m_LastHintChangedTimestamp = -1.0; // game time
};

class BehaviorUseAbility final : public HumanBehavior
{
public:
	explicit BehaviorUseAbility(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;
};

// Goes to the place that was chosen for a mine. To lay it there is the matter of whoever comes by it.
class BehaviorGoToAbilityHint final : public HumanBehavior
{
public:
	explicit BehaviorGoToAbilityHint(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;
};
