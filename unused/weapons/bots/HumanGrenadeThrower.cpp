#include "unused/weapons/bots/HumanGrenadeThrower.h"

#include "engine/core/Fields.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/memory/HumanResources.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/weapons/explosives/GrenadeBullet.h"

using engine::SceneObject;
using ReactionDefs::AnimatorStateProgress;
using ReactionDefs::GrenadeThrowStateProgress;

namespace
{

const engine::Registration<HumanGrenadeThrower> HUMAN_GRENADE_THROWER_REGISTRATION("HumanGrenadeThrower");

} // namespace

void HumanGrenadeThrower::Describe(engine::TypeDescription& outType)
{
	HumanObjectThrower::Describe(outType);
	outType.Field("m_ObjectType", &HumanGrenadeThrower::m_ObjectType);
	outType.Field("m_AddRandomRotation", &HumanGrenadeThrower::m_AddRandomRotation);
	outType.Field("m_GrenadeOffset", &HumanGrenadeThrower::m_GrenadeOffset);
}

void HumanGrenadeThrower::SetupObject()
{
	HumanObjectThrower::SetupObject();
	m_CurrentGrenadeBullet = m_ObjectToThrow ? m_ObjectToThrow->GetComponent<GrenadeBullet>() : nullptr;
	if (m_CurrentGrenadeBullet)
	{
		m_CurrentGrenadeBullet->SetOwnerBrain(m_HumanBrain.Get());
		m_CurrentGrenadeBullet->SetHandleCollisionWhileEnabled(false);
	}
}

void HumanGrenadeThrower::HandleEnabled()
{
	if (m_HumanAnimator && m_HumanAnimator->PartGrenade() != nullptr)
	{
		Listen(m_HumanAnimator->PartGrenade()->OnGrenadeStateChanged, &HumanGrenadeThrower::HandleGrenadeState);
	}
	if (m_HumanAnimator && m_HumanAnimator->PartAttackShoot() != nullptr)
	{
		Listen(m_HumanAnimator->PartAttackShoot()->OnSpitStateChanged, &HumanGrenadeThrower::HandleSpitState);
	}
}

const SceneObject* HumanGrenadeThrower::FindAim(bool inIsAtBody) const
{
	const HumanMemory& memory = m_HumanBrain->HumanMemory();
	if (memory.HumanResources != nullptr && memory.HumanResources->LookTransform.GetValue())
	{
		return memory.HumanResources->LookTransform.GetValue().Get();
	}
	const BasicBrain* target = memory.Targets.RecommendedTarget.Get();
	if (target == nullptr)
	{
		return nullptr;
	}
	return inIsAtBody ? target->Memory().GetShootAtTransform() : target->Memory().RootTransform.Get();
}

void HumanGrenadeThrower::HandleGrenadeState(GrenadeThrowStateProgress inProgress)
{
	if (!IsBrainActive() || !m_CurrentGrenadeBullet || !m_ThrowFrom)
	{
		return;
	}
	if (inProgress == GrenadeThrowStateProgress::SpawnInHand)
	{
		TakeInHand();
	}
	else if (inProgress == GrenadeThrowStateProgress::Throw)
	{
		m_ObjectToThrow->SetParent(nullptr);
		if (const SceneObject* aim = FindAim(false))
		{
			Throw(*aim);
		}
		else
		{
			m_ObjectToThrow->SetActive(false);
		}
	}
}

void HumanGrenadeThrower::TakeInHand()
{
	m_ObjectToThrow->SetParent(m_ThrowFrom.Get());
	m_ObjectToThrow->SetLocalPosition(m_GrenadeOffset);
	m_ObjectToThrow->SetLocalRotation(engine::Quaternion());
	m_ObjectToThrow->SetActive(true);
	m_CurrentGrenadeBullet->DeactivateSafetyLock();
}

void HumanGrenadeThrower::HandleSpitState(AnimatorStateProgress inProgress)
{
	if (inProgress != AnimatorStateProgress::InProgress || !IsBrainActive() || !m_CurrentGrenadeBullet || !m_ThrowFrom)
	{
		return;
	}
	m_ObjectToThrow->SetPose(m_ThrowFrom->Position(), m_ThrowFrom->Rotation());
	if (const SceneObject* aim = FindAim(true))
	{
		m_ObjectToThrow->SetActive(true);
		Throw(*aim);
	}
}

void HumanGrenadeThrower::Throw(const SceneObject& inAim)
{
	PlayThrowSound();
	ThrowAtTarget(*m_CurrentGrenadeBullet, inAim.Position(), m_HumanBrain.Get(), m_ObjectType, m_AddRandomRotation);
}
