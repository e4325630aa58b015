#include "game/characters/ragdoll/RagdollController.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Renderer.h"
#include "game/characters/ragdoll/RagdollHeadData.h"
#include "game/characters/ragdoll/RagdollPart.h"
#include "game/core/scene/Physics.h"

using engine::BodyBone;

namespace
{

const engine::Registration<RagdollController> RAGDOLL_CONTROLLER_REGISTRATION("RagdollController");

std::string NameOfBone(BodyBone inBone)
{
	return std::string(engine::EnumName(inBone));
}

} // namespace

void RagdollController::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RememberSpeedFromAnimation", &RagdollController::m_RememberSpeedFromAnimation);
	outType.Field("m_ForceSleeping", &RagdollController::m_ForceSleeping);
	outType.Field("m_PhysicLayerDead", &RagdollController::m_PhysicLayerDead);
	outType.Field("m_PhysicLayerAlive", &RagdollController::m_PhysicLayerAlive);
	outType.Field("m_KinematicLayer", &RagdollController::m_KinematicLayer);
	outType.Field("m_KinematicTrigger", &RagdollController::m_KinematicTrigger);
	outType.Field("m_AllParts", &RagdollController::m_AllParts);
	outType.Field("m_BodyMaterial", &RagdollController::m_BodyMaterial);
	outType.Field("m_TotalWeight", &RagdollController::m_TotalWeight);
	outType.Field("m_StandingBlendTime", &RagdollController::m_StandingBlendTime);
	outType.Field("m_SkinnedMeshes", &RagdollController::m_SkinnedMeshes);
	outType.Field("m_StandingRaycastMask", &RagdollController::m_StandingRaycastMask);
	outType.Field("m_HipsDepthModifier", &RagdollController::m_HipsDepthModifier);
	outType.Field("m_ChestDepthModifier", &RagdollController::m_ChestDepthModifier);
}

void RagdollController::HandleCreated()
{
	m_Animator = GetComponent<engine::Animator>();
	if (m_StandingRaycastMask == 0)
	{
		m_StandingRaycastMask = Physics::StaticObjects;
	}
}

bool RagdollController::RagdollActive() const
{
	return m_State != RagdollState::Animated && IsRunning();
}

void RagdollController::SetRagdollActive(bool inValue)
{
	if (inValue && m_State != RagdollState::Ragdolled)
	{
		SetToRagdoll();
	}
	else if (!inValue && m_State == RagdollState::Ragdolled)
	{
		StandUp(false);
	}
}

void RagdollController::SetToRagdoll()
{
	m_TimeInRagdoll = 0.0;
	m_State = RagdollState::Ragdolled;
	if (m_Animator)
	{
		m_Animator->SetEnabled(false);
	}
	bool isFirst = true;
	for (const engine::Ref<RagdollPart>& part : m_AllParts)
	{
		if (!part)
		{
			continue;
		}
		part->Body().SetKinematic(false);
		part->PartCollider().SetTrigger(false);
		if (std::exchange(isFirst, false))
		{
			part->Body().Wake();
		}
		part->Holder().SetLayer(m_IsAlive ? m_PhysicLayerAlive : m_PhysicLayerDead);
		if (m_RememberSpeedFromAnimation)
		{
			part->RestoreSpeed();
		}
	}
	RaiseStateChanged();
}

void RagdollController::StandUp(bool)
{
	const bool getsUp = m_State == RagdollState::Ragdolled && m_IsAlive;
	const engine::SceneObject* chest = getsUp ? GetBoneTransform(BodyBone::Chest) : nullptr;
	const bool isFaceUp = chest != nullptr && chest->Forward().Y > 0.0f;
	m_State = RagdollState::Animated;
	for (const engine::Ref<RagdollPart>& part : m_AllParts)
	{
		if (part)
		{
			part->Body().SetVelocity({});
			part->Body().SetKinematic(true);
			part->PartCollider().SetTrigger(m_KinematicTrigger);
			part->Holder().SetLayer(m_KinematicLayer);
		}
	}
	OptimizeAnimator();
	if (getsUp && m_Animator)
	{
		// The character's controller waits for the end of this animation.
		m_Animator->Play(isFaceUp ? "LieFaceUp_CombatIdle" : "LieFaceDown_CombatIdle");
	}
	RaiseStateChanged();
}

void RagdollController::RaiseStateChanged()
{
	OnRagdollActiveChanged(IsRunning() ? m_State : RagdollState::Animated);
}

void RagdollController::ForceUnfreeze()
{
	m_TimeInRagdoll = 0.0;
	for (const engine::Ref<RagdollPart>& part : m_AllParts)
	{
		if (part)
		{
			part->Body().Wake();
		}
	}
}

void RagdollController::ForceSetLayerToDead()
{
	for (const engine::Ref<RagdollPart>& part : m_AllParts)
	{
		if (part)
		{
			part->Holder().SetLayer(m_PhysicLayerDead);
		}
	}
}

engine::SceneObject* RagdollController::GetBoneTransform(BodyBone inBone)
{
	if (RagdollPart* part = GetPart(inBone))
	{
		return &part->Holder();
	}
	if (!m_Animator)
	{
		m_Animator = GetComponent<engine::Animator>();
	}
	if (!m_Animator)
	{
		return nullptr;
	}
	if (!m_Animator->IsEnabled())
	{
		engine::Log::Error("Animator not enabled");
		return nullptr;
	}
	engine::SceneObject* bone = m_Animator->Bone(inBone);
	if (bone == nullptr)
	{
		engine::Log::Error("can't find bone type " + NameOfBone(inBone) + " in animator!");
	}
	return bone;
}

RagdollPart* RagdollController::GetPart(BodyBone inBone) const
{
	for (const engine::Ref<RagdollPart>& part : m_AllParts)
	{
		if (part && part->BoneType() == inBone)
		{
			return part.Get();
		}
	}
	return nullptr;
}

bool RagdollController::PartHasGore(BodyBone inBone) const
{
	const RagdollPart* part = GetPart(inBone);
	return part != nullptr && part->HasGore();
}

void RagdollController::HidePart(BodyBone inBone, bool inHide, bool inWithGore)
{
	RagdollPart* part = GetPart(inBone);
	if (part == nullptr)
	{
		engine::Log::Warning("Ragdoll doesn't contain bone " + NameOfBone(inBone));
	}
	else if (inHide && inWithGore)
	{
		part->SeparatePart();
	}
	else
	{
		part->m_PartHidden = inHide;
	}
}

bool RagdollController::IsPartHidden(BodyBone inBone) const
{
	const RagdollPart* part = GetPart(inBone);
	if (part == nullptr)
	{
		engine::Log::Information("Ragdoll doesn't contain bone " + NameOfBone(inBone));
	}
	return part != nullptr && part->m_PartHidden;
}

void RagdollController::RestoreAllParts()
{
	if (RagdollPart* hips = GetPart(BodyBone::Hips))
	{
		hips->Holder().SetLocalPosition({});
		hips->Holder().SetLocalRotation({});
	}
	for (const engine::Ref<RagdollPart>& part : m_AllParts)
	{
		if (part)
		{
			part->m_PartHidden = false;
		}
	}
}

void RagdollController::HideAllGoreParticles()
{
	for (const engine::Ref<RagdollPart>& part : m_AllParts)
	{
		if (part)
		{
			part->ClearBloodParticle();
		}
	}
}

void RagdollController::OptimizeAnimator()
{
	if (m_Animator)
	{
		m_Animator->SetEnabled(true);
	}
}

engine::Task RagdollController::DelayedAnimatorSet(bool inAppliesRootMotion)
{
	co_await engine::NextFrame();
	if (m_Animator)
	{
		m_Animator->SetEnabled(true);
		m_Animator->SetAppliesRootMotion(inAppliesRootMotion);
	}
}

float RagdollController::AutomaticHeadSizeModifier() const
{
	return RagdollHeadData::GetHeadSize(Holder().Name());
}

float RagdollController::AutomaticHeadMoveDown() const
{
	return RagdollHeadData::GetHeadPosition(Holder().Name());
}

void RagdollController::HandlePhysicsStep()
{
	if (m_State == RagdollState::Ragdolled)
	{
		m_TimeInRagdoll += engine::Time::PHYSICS_STEP;
		if (m_ForceSleeping && m_TimeInRagdoll > RagdollTimeBeforeSleep)
		{
			PutToSleepWhenSettled();
		}
	}
	else if (m_State == RagdollState::Animated && m_RememberSpeedFromAnimation)
	{
		for (const engine::Ref<RagdollPart>& part : m_AllParts)
		{
			if (part)
			{
				part->StoreCurrentSpeed();
			}
		}
	}
}

void RagdollController::PutToSleepWhenSettled()
{
	bool isAnyAwake = false;
	for (const engine::Ref<RagdollPart>& part : m_AllParts)
	{
		if (!part || part->Body().IsSleeping())
		{
			continue;
		}
		// A part without gravity floats and moves the whole body.
		const engine::RigidBody& body = part->Body();
		if (body.Velocity().SquaredLength() > VelocitySleepSquared ||
		    body.AngularVelocity().SquaredLength() > AngularSleepSquared || !body.UsesGravity())
		{
			return;
		}
		isAnyAwake = true;
	}
	for (const engine::Ref<RagdollPart>& part : m_AllParts)
	{
		if (part && isAnyAwake)
		{
			part->Body().Sleep();
		}
	}
}
