#pragma once

#include "game/ai/nodes/HumanNodes.h"
#include "game/defs/abilities/AbilityType.h"

class AbilityHint;
class AbilityHintList;
class AbilityWrapper;

// Wants to use the character's ability as soon as it is available. Stays at 0 if the character has another ability, so
// that one tree can contain these desires for all abilities.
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
	// Called only while the ability could be used.
	virtual bool IsWorthIt() { return true; }

	bool IsEnemyClose() const;
	// Returns the closest free hint, or nullptr. For mines, also nullptr while enemies are near.
	AbilityHint* FindHint(float inRadius) const;
	AbilityWrapper* Ability() const;

	const ::AbilityType m_AbilityType;
	double m_LastHintBasedAbilityLossTimestamp = -1.0; // game time

private:
	bool IsAbilityAvailable() const;

	int m_Desirability;
};

// Heals itself after any damage.
class DesireUseMedishotAbility final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;
};

// Turns into a heavy unit when an enemy is close.
class DesireUseHeavyAbility final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override { return IsEnemyClose(); }
};

// Uses the jammer at random while an enemy is close, unless the other side is jammed already.
class DesireUseECMJammerAbility final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;

private:
	bool IsECMJammerAlreadyUsed() const;
};

// Drops ammunition for its side, after a random delay.
class DesireUseAmmoDropAbility final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;
};

// Deploys a sentry gun or a mine when the character happens to pass a hint.
class DesireUseAbilityPassively final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;
};

// Looks for a hint in a larger radius, and makes the character go there to deploy a sentry gun or a mine.
class DesireUseAbilityActively final : public DesireUseAbility
{
public:
	using DesireUseAbility::DesireUseAbility;

protected:
	bool IsWorthIt() override;

private:
	bool MayBeDisturbed() const;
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

// Walks to the hint that was chosen for a mine or a sentry gun. DesireUseAbilityPassively deploys it there.
class BehaviorGoToAbilityHint final : public HumanBehavior
{
public:
	explicit BehaviorGoToAbilityHint(BaseMemory& inMemory) : HumanBehavior(inMemory) {}
	void OnTick(float inBrainDeltaTime) override;
};
