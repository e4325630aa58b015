#pragma once

#include "game/weapons/bots/AIAbilityBase.h"

// Keeps the time of a computer-controlled character's ability: how long it lasts, and when it can be used again.
class AbilityWrapper final
{
public:
	explicit AbilityWrapper(AIAbilityBase& inAbility) : m_Ability(inAbility) {}

	AIAbilityBase* Ability() const { return m_Ability.Get(); }
	AbilityType Type() const { return m_Ability ? m_Ability->AbilityType : AbilityType::Unknown; }

	bool IsRechargeTimerStarted() const;
	bool IsDurationTimerStarted() const;
	bool IsRechargeTimerAtZero() const;
	bool IsDurationTimerAtZero() const;
	// False, and a message, when it runs already.
	bool StartRechargeTimer();
	bool StartDurationTimer();
	void ResetRechargeTimer();
	void ResetDurationTimer();

	// Charged, and not in use.
	bool IsAbilityAvailable() const;
	void ExecuteAbilityAndStartDurationTimer();
	// For every tick of a desire that wants to use it; nothing else moves the time on.
	void UpdateTimers();
	// Whoever dies has to charge it anew.
	void OnDeath();
	bool IsAbilityRunning() const { return m_AbilityStarted; }
	void DisableAbility() { m_AbilityStarted = false; }

	// Whole seconds, or -1 when it is over.
	int GetRemainingTimeToRecharge() const;
	int GetRemainingDurationTime() const;

private:
	bool HasAbility() const;

	engine::Ref<AIAbilityBase> m_Ability;
	bool m_AbilityStarted = false;
};
