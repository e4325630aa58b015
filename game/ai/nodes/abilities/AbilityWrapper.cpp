#include "game/ai/nodes/abilities/AbilityWrapper.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"

#include <cmath>

namespace
{

constexpr double STOPPED = -1.0;

bool IsAtZero(double inStart, float inLength)
{
	return engine::Time::Now() - inStart >= inLength;
}

bool StartTimer(double& outStart, const char* inName)
{
	if (outStart != STOPPED)
	{
		engine::Log::Information(std::string(inName) + " timer already started!");
		return false;
	}
	outStart = engine::Time::Now();
	return true;
}

int RemainingSeconds(double inStart, float inLength)
{
	const double left = inStart + inLength - engine::Time::Now();
	return left < 0.0 ? -1 : static_cast<int>(std::nearbyint(left));
}

} // namespace

bool AbilityWrapper::HasAbility() const
{
	if (!m_Ability)
	{
		engine::Log::Information("Ability cannot be started, it is null!");
	}
	return m_Ability.Get() != nullptr;
}

bool AbilityWrapper::IsRechargeTimerStarted() const
{
	return m_Ability && m_Ability->m_RechargeTimerStart != STOPPED;
}

bool AbilityWrapper::IsDurationTimerStarted() const
{
	return m_Ability && m_Ability->m_DurationTimerStart != STOPPED;
}

bool AbilityWrapper::IsRechargeTimerAtZero() const
{
	return m_Ability && IsAtZero(m_Ability->m_RechargeTimerStart, m_Ability->m_RechargeTime);
}

bool AbilityWrapper::IsDurationTimerAtZero() const
{
	return m_Ability && IsAtZero(m_Ability->m_DurationTimerStart, m_Ability->m_Duration);
}

bool AbilityWrapper::StartRechargeTimer()
{
	return HasAbility() && StartTimer(m_Ability->m_RechargeTimerStart, "Recharge");
}

bool AbilityWrapper::StartDurationTimer()
{
	return HasAbility() && StartTimer(m_Ability->m_DurationTimerStart, "Duration");
}

void AbilityWrapper::ResetRechargeTimer()
{
	if (HasAbility())
	{
		m_Ability->m_RechargeTimerStart = STOPPED;
	}
}

void AbilityWrapper::ResetDurationTimer()
{
	if (HasAbility())
	{
		m_Ability->m_DurationTimerStart = STOPPED;
	}
}

bool AbilityWrapper::IsAbilityAvailable() const
{
	return HasAbility() && IsRechargeTimerStarted() && IsRechargeTimerAtZero() && !IsDurationTimerStarted();
}

void AbilityWrapper::ExecuteAbilityAndStartDurationTimer()
{
	if (HasAbility())
	{
		StartDurationTimer();
		m_Ability->Execute();
		m_AbilityStarted = true;
	}
}

void AbilityWrapper::UpdateTimers()
{
	if (!m_Ability)
	{
		return;
	}
	const bool isRunning = IsDurationTimerStarted() && !IsDurationTimerAtZero();
	if (!isRunning && !IsRechargeTimerStarted())
	{
		StartRechargeTimer();
	}
	if (!isRunning)
	{
		ResetDurationTimer();
		if (IsRechargeTimerAtZero() && m_AbilityStarted)
		{
			m_AbilityStarted = false;
			ResetRechargeTimer();
		}
	}
}

void AbilityWrapper::OnDeath()
{
	if (HasAbility())
	{
		ResetDurationTimer();
		m_AbilityStarted = false;
		ResetRechargeTimer();
		StartRechargeTimer();
	}
}

int AbilityWrapper::GetRemainingTimeToRecharge() const
{
	return m_Ability ? RemainingSeconds(m_Ability->m_RechargeTimerStart, m_Ability->m_RechargeTime) : -1;
}

int AbilityWrapper::GetRemainingDurationTime() const
{
	return m_Ability ? RemainingSeconds(m_Ability->m_DurationTimerStart, m_Ability->m_Duration) : -1;
}
