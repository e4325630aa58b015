#include "game/characters/health/ObjectStatus.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace
{
const engine::Registration<ObjectStatusWrapper> OBJECT_STATUS_WRAPPER_REGISTRATION("ObjectStatusWrapper");
} // namespace

// --- ObjectStatusBase ---

void ObjectStatusBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_HP", &ObjectStatusBase::m_HP);
	outType.Field("m_SP", &ObjectStatusBase::m_SP);
}

void ObjectStatusBase::HandleCreated()
{
	m_MaxHP = m_HP;
	m_MaxSP = m_SP;
}

void ObjectStatusBase::ResetHP(float inValue)
{
	m_HP = inValue;
	m_MaxHP = inValue;
}

void ObjectStatusBase::ResetSP(float inValue)
{
	m_SP = inValue;
	m_MaxSP = inValue;
}

float ObjectStatusBase::RemoveShield(float inDamage)
{
	const float left = m_SP - inDamage;
	m_SP = std::max(left, 0.0f);
	return std::max(-left, 0.0f);
}

float ObjectStatusBase::RemoveHealth(float inDamage)
{
	if (inDamage < 0.0f)
	{
		engine::Log::Error("HEALTH damage is negative");
	}
	m_HP -= inDamage;
	return m_HP;
}

void ObjectStatusBase::Restart()
{
	m_HP = m_MaxHP;
	m_SP = m_MaxSP;
	m_IsDeath = false;
	OnReset();
}

// --- ObjectStatus ---

void ObjectStatus::TransferDamageTo::Describe(engine::RecordDescription<TransferDamageTo>& outRecord)
{
	outRecord.Field("m_Multiplier", &TransferDamageTo::m_Multiplier);
	outRecord.Field("m_Target", &TransferDamageTo::m_Target);
}

void ObjectStatus::Describe(engine::TypeDescription& outType)
{
	ObjectStatusBase::Describe(outType);
	outType.Field("m_RemoveHPSPWhenDamaged", &ObjectStatus::m_RemoveHPSPWhenDamaged);
	outType.Field("m_TransferDamageTo", &ObjectStatus::m_TransferDamageTo);
}

void ObjectStatus::AddTransferTarget(ObjectStatus& inTarget, float inMultiplier)
{
	const bool isKnown = std::any_of(m_TransferDamageTo.begin(), m_TransferDamageTo.end(),
	                                 [&](const TransferDamageTo& inLink) { return inLink.m_Target == &inTarget; });
	if (!isKnown)
	{
		m_TransferDamageTo.push_back({inMultiplier, inTarget});
	}
}

float ObjectStatus::RemoveShield(float inDamage)
{
	return m_RemoveHPSPWhenDamaged ? ObjectStatusBase::RemoveShield(inDamage) : 0.0f;
}

float ObjectStatus::RemoveHealth(float inDamage)
{
	return m_RemoveHPSPWhenDamaged ? ObjectStatusBase::RemoveHealth(inDamage) : ActualHP();
}

void ObjectStatus::ForceDeath(float inRemainingHP, DamageType inType, const HitInfo* inHit)
{
	if (!IsDeath())
	{
		SetActualSP(0.0f);
		SetActualHP(-1.0f);
		HandleDeath(inRemainingHP, inType, inHit);
	}
}

void ObjectStatus::TransferDamage(float inDamage, DamageType inType, const HitInfo* inHit)
{
	for (const TransferDamageTo& link : m_TransferDamageTo)
	{
		if (link.m_Target)
		{
			link.m_Target->DoDamage(link.m_Multiplier * inDamage, inType, inHit, true);
		}
	}
}

void ObjectStatus::TransferForce(float inForce, const HitInfo* inHit)
{
	for (const TransferDamageTo& link : m_TransferDamageTo)
	{
		if (link.m_Target)
		{
			link.m_Target->ApplyForce(link.m_Multiplier * inForce, inHit, true);
		}
	}
}

void ObjectStatus::SendDamageEvents(float inDamage, DamageType inType, const HitInfo* inHit, bool inIsTransferred)
{
	OnDamageReceived(inDamage, ActualSP(), ActualHP(), inType, inHit, inIsTransferred);
}

void ObjectStatus::SendForceEvents(float inForce, const HitInfo* inHit, bool inIsTransferred)
{
	OnForceReceived(inForce, inHit, inIsTransferred);
}

void ObjectStatus::SendDestructionEvents(float inRemainingHP, DamageType inType, const HitInfo* inHit)
{
	if (!OnDestruction.IsEmpty())
	{
		OnDestruction(inRemainingHP, inType, inHit);
	}
}
