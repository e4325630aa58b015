/*
 * Brings a character to the place in Script.ActualPOI and runs the action there. The desires turn
 * distance, idling and script control into a desirability; the behaviours take the lock on the
 * place, steer the character or call Accept, and give the lock back when they end. ActualPOI is
 * shared with the places, which replace it when they hand the character on, so the behaviours read
 * it anew on each tick.
 */
#include "unused/ai/nodes/moving/POINodes.h"

#include "engine/core/Log.h"
#include "game/ai/framework/HumanBrain.h"

using engine::Vector3;
using MoveSpeed = EnemyDefs::ActualHumanMoveSpeed;

namespace
{

// A place that has already handed the character on is no longer locked by it, so it is left alone.
// Stop comes before Unlock, while the place still belongs to this character.
void StopAndFree(POIItem* outPOI, HumanBrain* inBrain)
{
	if (outPOI != nullptr && outPOI->IsLockedBy(inBrain))
	{
		outPOI->Stop(*inBrain);
		outPOI->Unlock(inBrain);
	}
}

MoveSpeed GetMoveSpeed(HumanMemory::Script::ScriptPOIMoveSpeed inScriptSpeed, MoveSpeed inPresent)
{
	using ScriptSpeed = HumanMemory::Script::ScriptPOIMoveSpeed;
	return inScriptSpeed == ScriptSpeed::Slow   ? MoveSpeed::Slow
	       : inScriptSpeed == ScriptSpeed::Fast ? MoveSpeed::Fast
	                                            : inPresent;
}

} // namespace

void DesireIdleMoveToPOI::OnTick(float)
{
	constexpr float ARRIVED2 = 0.5f; // squared metres
	const POIItem* const poi = m_HumanMemory.Script.ActualPOI.Get();
	// 0.5 squared metres is about 0.71 m: at 0.8 m the character still wants to go (0.64), at 0.6
	// m it doesn't (0.36).
	const bool isAway = poi != nullptr && (poi->Position() - RootPositionOf(m_HumanMemory)).SquaredLength() > ARRIVED2;
	m_ActualDesirability = isAway ? m_Desirability : 0;
}

void BehaviorMoveToPOI::OnActivate()
{
	if (Resources() == nullptr)
	{
		return;
	}
	TryWrite(Resources()->IsInCover, false);
	TryWrite(Resources()->Crouch, false);
	TryWrite(Resources()->Aim, false);
	TryWrite(Resources()->LookDirection, Vector3::Zero());
	TryWrite(Resources()->LookTransform, nullptr);
	if (POIItem* poi = m_HumanMemory.Script.ActualPOI.Get())
	{
		MoveToPOI(*poi);
	}
}

void BehaviorMoveToPOI::OnTick(float)
{
	POIItem* const poi = m_HumanMemory.Script.ActualPOI.Get();
	if (Resources() == nullptr || poi == nullptr)
	{
		return;
	}
	if (!poi->IsLocked())
	{
		MoveToPOI(*poi);
	}
	else
	{
		TryWrite(Resources()->MovePosition, poi->Position());
	}
}

void BehaviorMoveToPOI::MoveToPOI(POIItem& outPOI)
{
	HumanBrain* const brain = m_HumanMemory.HumanBrain.Get();
	// Without control of MovePosition the place isn't locked either, so others can still use it.
	// Callers must have checked Resources().
	if (brain == nullptr || !Resources()->MovePosition.TryToLock(this))
	{
		return;
	}
	if (!outPOI.IsLocked())
	{
		outPOI.Lock(brain);
	}
	if (outPOI.IsLockedBy(brain))
	{
		Resources()->MovePosition.SetValue(outPOI.Position(), this);
	}
	TryWrite(Resources()->MoveSpeed,
	         GetMoveSpeed(m_HumanMemory.Script.ActualPOIMoveSpeed, Resources()->MoveSpeed.GetValue()));
}

void BehaviorMoveToPOI::OnDeactivate()
{
	POIItem* const poi = m_HumanMemory.Script.ActualPOI.Get();
	if (poi != nullptr && poi->IsLockedBy(m_HumanMemory.HumanBrain.Get()))
	{
		// Only the lock is given back. There is no Stop here, because this behaviour never calls
		// Accept.
		poi->Unlock(m_HumanMemory.HumanBrain.Get());
	}
}

void DesireScriptOrIdle::OnTick(float)
{
	const bool isIdle = m_HumanMemory.Script.IsPOIAnimationRunning || m_HumanMemory.Status.IsInIdle;
	m_ActualDesirability = m_HumanMemory.Script.ScriptOverride ? m_DesirabilityScript : isIdle ? m_DesirabilityIdle : 0;
}

void DesireScriptOrIdle::OnDesireLost()
{
	POIItem* const poi = m_HumanMemory.Script.ActualPOI.Get();
	if (poi != nullptr && poi->IsLockedBy(m_HumanMemory.HumanBrain.Get()))
	{
		engine::Log::Error("Unreleased POI: " + poi->Holder().Name() + "|" + m_HumanMemory.RootTransform->Name());
		StopAndFree(poi, m_HumanMemory.HumanBrain.Get());
	}
	m_HumanMemory.Script.ActualPOI = nullptr;
}

void BehaviorDoPOIAction::OnActivate()
{
	if (Resources() == nullptr)
	{
		return;
	}
	TryWrite(Resources()->IsInCover, false);
	TryWrite(Resources()->Crouch, false);
	TryWrite(Resources()->Aim, false);
	TryWrite(Resources()->LookTransform, nullptr);
	if (POIItem* poi = m_HumanMemory.Script.ActualPOI.Get())
	{
		AcceptPOI(*poi);
	}
}

// Also goes on with a lock that this character already holds, such as one taken for it by
// SendBrainToPOI. A place held by someone else is left alone, and OnTick tries again once it is
// free.
void BehaviorDoPOIAction::AcceptPOI(POIItem& outPOI)
{
	HumanBrain* const brain = m_HumanMemory.HumanBrain.Get();
	if (!outPOI.IsLocked() && brain != nullptr)
	{
		outPOI.Lock(brain);
	}
	if (outPOI.IsLockedBy(brain))
	{
		m_ActualPOI = outPOI;
		outPOI.Accept(*brain);
	}
}

void BehaviorDoPOIAction::OnTick(float)
{
	if (Resources() == nullptr)
	{
		return;
	}
	if (!m_HumanMemory.Status.IsInIdle && !m_HumanMemory.Script.ScriptOverride)
	{
		LeavePOI();
		return;
	}
	POIItem* const poi = m_HumanMemory.Script.ActualPOI.Get();
	if (poi != m_ActualPOI.Get())
	{
		LeavePOI();
	}
	if (poi == nullptr)
	{
		return;
	}
	if (!poi->IsLocked())
	{
		AcceptPOI(*poi);
	}
	TryWrite(Resources()->LookDirection, m_ActualPOI ? m_ActualPOI->Direction() : Vector3::Zero());
}

// Can be called on every tick: once the lock is gone, StopAndFree does nothing. m_ActualPOI keeps
// its value.
void BehaviorDoPOIAction::LeavePOI()
{
	StopAndFree(m_ActualPOI.Get(), m_HumanMemory.HumanBrain.Get());
}

void BehaviorDoPOIAction::OnDeactivate()
{
	LeavePOI();
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->LookDirection, Vector3::Zero());
	}
}
