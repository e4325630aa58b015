#pragma once

#include "game/weapons/bots/AIAbilityBase.h"

// Duration and recharge timers of a computer-controlled character's ability.
class AbilityWrapper final
{
public:
	// A respawned bot gets a new wrapper. If it died while the ability was in use, the recharge is still due.
	explicit AbilityWrapper(AIAbilityBase& inAbility) : m_Ability(inAbility), m_AbilityStarted(IsDurationTimerStarted())
	{
	}

	AIAbilityBase* Ability() const { return m_Ability.Get(); }
	AbilityType Type() const { return m_Ability ? m_Ability->AbilityType : AbilityType::Unknown; }

	bool IsRechargeTimerStarted() const;
	bool IsDurationTimerStarted() const;
	bool IsRechargeTimerAtZero() const;
	bool IsDurationTimerAtZero() const;
	// Return false and log a message if the timer is running already.
	bool StartRechargeTimer();
	bool StartDurationTimer();
	void ResetRechargeTimer();
	void ResetDurationTimer();

	// Recharged, and not in use.
	bool IsAbilityAvailable() const;
	void ExecuteAbilityAndStartDurationTimer();
	// Call it in every tick of a desire that wants to use the ability. Otherwise its timers neither end nor restart.
	void UpdateTimers();
	// Restarts the recharge.
	void OnDeath();
	bool IsAbilityRunning() const { return m_AbilityStarted; }

	// --- Not called yet ---
	void DisableAbility() { m_AbilityStarted = false; }
	// In whole seconds; -1 if the time is over.
	int GetRemainingTimeToRecharge() const;
	int GetRemainingDurationTime() const;

private:
	bool HasAbility() const;

	engine::Ref<AIAbilityBase> m_Ability;
	bool m_AbilityStarted = false;
};
