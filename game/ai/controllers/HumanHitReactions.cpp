// Hit reactions of HumanController: flinching, knockback, ragdoll and freezing.

#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"
#include "game/ai/controllers/HumanController.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/ai/paths/AIAgentPath.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/ragdoll/RagdollPart.h"
#include "game/core/maths/StiffnessSprings.h"

#include <algorithm>

namespace
{

using EnemyDefs::HitFromSide;
using engine::BodyBone;
using engine::Vector3;

constexpr float SIDE_LIMIT = 0.7071f; // cosine of 45 degrees
constexpr int FRAMES_OF_A_HIT = 3;
constexpr float SETTLED_SPEED2 = 0.1f;

} // namespace

void HumanController::ListenToBodyParts()
{
	HumanStatus& status = *m_HumanStatus;
	const auto listen = [&](BodyBone inBone, auto inHandler) {
		if (BodyPartStatus* const part = status.GetChildBodyBone(inBone))
		{
			Listen(part->OnDamageReceived, inHandler);
		}
	};
	for (const BodyBone bone : {BodyBone::LeftLowerArm, BodyBone::LeftUpperArm})
	{
		listen(bone, &HumanController::HandleArmHit<HitFromSide::LeftArm>);
	}
	for (const BodyBone bone : {BodyBone::RightLowerArm, BodyBone::RightUpperArm})
	{
		listen(bone, &HumanController::HandleArmHit<HitFromSide::RightArm>);
	}
	for (const BodyBone bone : {BodyBone::LeftUpperLeg, BodyBone::LeftLowerLeg})
	{
		listen(bone, &HumanController::HandleLegHit<HitFromSide::LeftLeg>);
	}
	for (const BodyBone bone : {BodyBone::RightUpperLeg, BodyBone::RightLowerLeg})
	{
		listen(bone, &HumanController::HandleLegHit<HitFromSide::RightLeg>);
	}
	listen(BodyBone::Chest, &HumanController::HandleBodyHit);
	Listen(status.OnDamageReceived, &HumanController::HandleBodyHit);
	listen(BodyBone::Head, &HumanController::HandleHeadHit);
}

HumanController::AttackFromSide HumanController::GetHitSide(const engine::SceneObject& inBody, const HitInfo* inHit)
{
	if (inHit == nullptr)
	{
		return AttackFromSide::Front;
	}
	const Vector3 way = Vector3{inHit->m_Direction.X, 0.0f, inHit->m_Direction.Z}.Normalized();
	const float ahead = engine::Dot(inBody.Forward(), way);
	if (ahead <= -SIDE_LIMIT)
	{
		return AttackFromSide::Front;
	}
	if (ahead >= SIDE_LIMIT)
	{
		return AttackFromSide::Back;
	}
	return engine::Dot(inBody.Right(), way) <= 0.0f ? AttackFromSide::Right : AttackFromSide::Left;
}

float HumanController::GetHitPower(float inDamage) const
{
	return inDamage / m_HumanStatus->MaximumHP() * 2.0f;
}

void HumanController::DoSmallHit(EnemyDefs::HitFromSide inReaction, float inPower)
{
	m_HumanAnimator->PartHitReactions()->SetTakeHit(inReaction);
	m_HumanAnimator->PartHitReactions()->SetTakeHitPower(std::clamp(inPower, 0.0f, 1.0f));
	StartTask(SwitchBackTakeHit());
}

engine::Task HumanController::SwitchBackTakeHit()
{
	for (int i = 0; i < FRAMES_OF_A_HIT; ++i)
	{
		co_await engine::NextFrame();
	}
	m_HumanAnimator->PartHitReactions()->SetTakeHit(HitFromSide::None);
}

template <EnemyDefs::HitFromSide Reaction>
void HumanController::HandleArmHit(float inDamage, float, float, DamageType, const HitInfo* inHit, bool inIsTransferred)
{
	const AttackFromSide side = GetHitSide(Holder(), inHit);
	if (inIsTransferred || side == AttackFromSide::Back || m_ResourcesInternal->m_IsJumping.GetValue() ||
	    m_ResourcesInternal->m_ActualPose.GetValue() == EnemyDefs::ActualHumanPosition::LieProne)
	{
		return;
	}
	EnemyDefs::HitFromSide reaction = Reaction;
	if (side != AttackFromSide::Front)
	{
		reaction = side == AttackFromSide::Left ? HitFromSide::FullBodyLeft : HitFromSide::FullBodyRight;
	}
	m_HumanAnimator->PartHitReactions()->SetTakeHit(reaction);
	m_HumanAnimator->PartHitReactions()->SetTakeHitPower(GetHitPower(inDamage));
	StartTask(SwitchBackTakeHit());
}

template <EnemyDefs::HitFromSide Reaction>
void HumanController::HandleLegHit(float inDamage, float, float, DamageType, const HitInfo*, bool inIsTransferred)
{
	if (!inIsTransferred)
	{
		DoSmallHit(Reaction, GetHitPower(inDamage));
	}
}

void HumanController::HandleHeadHit(float inDamage, float, float, DamageType, const HitInfo*, bool)
{
	DoSmallHit(HitFromSide::Head, GetHitPower(inDamage));
}

void HumanController::HandleBodyHit(float inDamage, float, float, DamageType, const HitInfo* inHit,
                                    bool inIsTransferred)
{
	if (inDamage <= 0.0f || inIsTransferred)
	{
		return;
	}
	if (inHit != nullptr)
	{
		m_ResourcesInternal->m_DamageInfoList.GetValue()->AddDamage(inHit->m_SourceBrain.Get(), inDamage);
	}
	const auto reactToFront = [&] {
		const Vector3 offset = inHit != nullptr ? inHit->m_Position - Holder().Position() : Holder().Right();
		return engine::Dot(Holder().Right(), Vector3{offset.X, 0.0f, offset.Z}) > 0.0f ? HitFromSide::RightArm
		                                                                               : HitFromSide::LeftArm;
	};
	EnemyDefs::HitFromSide reaction = HitFromSide::FullBodyBack;
	switch (GetHitSide(Holder(), inHit))
	{
	case AttackFromSide::Left:
		reaction = HitFromSide::FullBodyLeft;
		break;
	case AttackFromSide::Right:
		reaction = HitFromSide::FullBodyRight;
		break;
	case AttackFromSide::Front:
		reaction = reactToFront();
		break;
	case AttackFromSide::Back:
		break;
	}
	DoSmallHit(reaction, GetHitPower(inDamage));
}

void HumanController::OnLegHit(float inDamage, EnemyDefs::HitFromSide inReaction)
{
	DoSmallHit(inReaction, GetHitPower(inDamage));
}

void HumanController::ApplyBigHitToLegs()
{
	if (m_ResourcesInternal->m_ActualPose.GetValue() == EnemyDefs::ActualHumanPosition::Standing)
	{
		m_HumanAnimator->PartHitReactions()->SetTakeHit(HitFromSide::FullBodyLegs);
		StartTask(SwitchBackTakeHit());
	}
}

void HumanController::HandleTakingHits(Progress inProgress)
{
	if (inProgress == Progress::Began)
	{
		m_ResourcesInternal->m_IsTakingHits.SetValue(true);
		SwitchHandler(GetDoNotMoveHandler());
	}
	else if (m_ResourcesInternal->m_IsTakingHits.GetValue())
	{
		m_ResourcesInternal->m_IsTakingHits.SetValue(false);
		// The repeated events of the current animator states may then select another move handler.
		SwitchHandler(GetStandartMoveHandler());
		m_HumanAnimator->ForceFireStateMachineEvent();
	}
}

void HumanController::HandleBodyPartDestroyed(BodyBone inBone, DamageType, const HitInfo* inHit)
{
	const auto isOneOf = [&](BodyBone inUpper, BodyBone inLower) { return inBone == inUpper || inBone == inLower; };
	HumanResourcesInternal& resources = *m_ResourcesInternal;
	if (isOneOf(BodyBone::LeftUpperArm, BodyBone::LeftLowerArm))
	{
		resources.m_LeftArmDestroyed.SetValue(true);
	}
	else if (isOneOf(BodyBone::RightUpperArm, BodyBone::RightLowerArm))
	{
		resources.m_RightArmDestroyed.SetValue(true);
	}
	const bool isLeftLeg = isOneOf(BodyBone::LeftUpperLeg, BodyBone::LeftLowerLeg);
	const bool isRightLeg = isOneOf(BodyBone::RightUpperLeg, BodyBone::RightLowerLeg);
	if (!isLeftLeg && !isRightLeg)
	{
		return;
	}
	(isLeftLeg ? resources.m_LeftLegDestroyed : resources.m_RightLegDestroyed).SetValue(true);
	// A ragdoll without a leg could never stand up again.
	if (m_Memory->Status.IsInRagdoll && !m_HumanStatus->IsDeath())
	{
		m_HumanStatus->ForceKillHuman(DamageType::Script, inHit);
	}
}

void HumanController::HandleForce(float inForce, const HitInfo* inHit, bool)
{
	if (m_HumanStatus->IsDeath())
	{
		return;
	}
	m_Memory->Targets.IsInValidPosition.SetValue(false);
	if (inHit != nullptr)
	{
		StartTask(ApplyImpulse(inForce, inHit->m_Direction));
	}
}

engine::Task HumanController::ApplyImpulse(float inForce, Vector3 inDirection)
{
	if (WeightCategory() != EnemyDefs::WeightCategories::Normal)
	{
		inForce *= WeightCategory() == EnemyDefs::WeightCategories::Heavy ? 0.2f : 0.1f;
	}
	using namespace Springs::StiffnessAndDumping;
	VectorSpring spring(std::make_shared<SpringParameters>(0.2f, 0.2f, 0.2f, 0.7f, 0.7f, 0.7f));
	spring.m_ActualValue =
	    engine::Scale(inDirection * inForce, {1.0f, 0.1f, 1.0f}) * (0.25f / m_CharacterController->Radius());
	do
	{
		spring.FixedUpdate(static_cast<float>(engine::Time::PHYSICS_STEP));
		m_CharacterController->Move(spring.m_ActualValue * static_cast<float>(engine::Time::PHYSICS_STEP));
		co_await engine::NextFrame();
	} while (IsEnabled() && spring.m_ActualValue.SquaredLength() > 0.01f);
}

bool HumanController::CanDoRagdoll() const
{
	return !m_ResourcesInternal->m_LeftLegDestroyed.GetValue() &&
	       !m_ResourcesInternal->m_RightLegDestroyed.GetValue() && m_HumanAnimator->MovementData().m_CanRagdoll;
}

engine::Task HumanController::SwitchToRagdoll(float inForce, Vector3 inDirection, bool inMonitorStandUp)
{
	if (!(m_AIAgentPath->Target() == Vector3::Zero()))
	{
		m_LastValidTargetBeforeRagdoll = m_AIAgentPath->Target();
	}
	m_AIAgentPath->GeneralStop();
	const int taskID = ++m_RagdollTaskID;
	m_Memory->Status.IsInRagdoll = true;
	m_HumanAnimator->PartScript()->SetFalling(false);
	m_RagdollController->m_IsAlive = !m_HumanStatus->IsDeath();
	m_RagdollController->SetRagdollActive(true);
	m_CharacterController->SetEnabled(false);
	SwitchHandler(nullptr);
	co_await engine::NextPhysicsStep();
	if (RagdollPart* chest = m_RagdollController->GetPart(BodyBone::Chest))
	{
		chest->Body().SetVelocity(chest->Body().Velocity() + inDirection * inForce);
	}
	co_await engine::Seconds(2.0);
	if (taskID == m_RagdollTaskID && inMonitorStandUp)
	{
		StartTask(StandUp(m_LastValidTargetBeforeRagdoll, ++m_RagdollTaskID));
	}
}

engine::Task HumanController::StandUp(Vector3 inOldTarget, int inTaskID)
{
	while (inTaskID == m_RagdollTaskID)
	{
		for (int i = 0; i < 3; ++i)
		{
			co_await engine::NextFrame();
		}
		if (m_HumanStatus->IsDeath())
		{
			co_return;
		}
		RagdollPart* const chest = m_RagdollController->GetPart(BodyBone::Chest);
		if (chest == nullptr || chest->Body().Velocity().SquaredLength() <= SETTLED_SPEED2)
		{
			m_CharacterController->SetEnabled(true);
			m_RagdollController->SetRagdollActive(false);
			break;
		}
	}
	if (m_AIAgentPath && m_AIAgentPath->Target() == Vector3::Zero())
	{
		m_AIAgentPath->SetTarget(inOldTarget);
	}
}

void HumanController::HandleRagdollState(Progress inProgress)
{
	if (inProgress == Progress::Ended || inProgress == Progress::Began)
	{
		m_Memory->Status.IsInRagdoll = inProgress == Progress::Began;
		SwitchHandler(inProgress == Progress::Began ? nullptr : GetStandartMoveHandler());
	}
}

void HumanController::SwitchToFreeze()
{
	++m_RagdollTaskID;
	m_AIAgentPath->GeneralStop();
	m_Memory->Status.IsInRagdoll = true;
	m_RagdollController->m_IsAlive = !m_HumanStatus->IsDeath();
	m_RagdollController->SetRagdollActive(true);
	m_RagdollController->ForceUnfreeze();
	SwitchHandler(nullptr);
	const auto& parts = m_RagdollController->AllParts();
	m_SpeedBeforeFreeze = parts.empty() ? Vector3::Zero() : parts.front()->Body().Velocity();
	for (const engine::Ref<RagdollPart>& part : parts)
	{
		part->Body().SetKinematic(true);
		part->Body().SetUsesGravity(false);
	}
}

void HumanController::Unfreeze(bool inUseSpeedBeforeFreeze, bool inUseGravity)
{
	m_RagdollController->ForceUnfreeze();
	for (const engine::Ref<RagdollPart>& part : m_RagdollController->AllParts())
	{
		engine::RigidBody& body = part->Body();
		body.SetKinematic(false);
		body.SetUsesGravity(inUseGravity);
		if (inUseSpeedBeforeFreeze)
		{
			body.SetVelocity(body.Velocity() + m_SpeedBeforeFreeze);
		}
	}
}
