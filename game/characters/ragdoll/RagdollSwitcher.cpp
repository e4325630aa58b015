#include "game/characters/ragdoll/RagdollSwitcher.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/physics/RigidBody.h"
#include "game/ai/controllers/HumanController.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/ragdoll/CollisionMonitor.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/settings/options/VideoSettings.h"

using DestructionDefs::DamageType;
using engine::BodyBone;

namespace
{

const engine::Registration<RagdollSwitcher> RAGDOLL_SWITCHER_REGISTRATION("RagdollSwitcher");

constexpr double BURST_SECONDS = 0.1;
// More damage in quick succession than this fraction of the maximum health turns the body into a ragdoll immediately.
constexpr float HARD_BURST = 0.9f;

bool CountsForBurst(DamageType inType)
{
	return inType == DamageType::BigMelee || inType == DamageType::ShotSmall || inType == DamageType::ShotMedium ||
	       inType == DamageType::ShotBig;
}

} // namespace

void RagdollSwitcher::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CollisionMonitors", &RagdollSwitcher::m_CollisionMonitors);
	outType.Field("m_RagdollController", &RagdollSwitcher::m_RagdollController);
	outType.Field("m_RootStatus", &RagdollSwitcher::m_RootStatus);
}

void RagdollSwitcher::SetRootStatus(engine::Ref<HumanStatus> inRootStatus)
{
	m_RootStatus = std::move(inRootStatus);
}

void RagdollSwitcher::HandleCreated()
{
	const engine::SceneObject* chest = m_RagdollController->GetBoneTransform(BodyBone::Chest);
	m_ChestRigidbody = chest != nullptr ? chest->GetComponent<engine::RigidBody>() : nullptr;
	Settings::VideoSettings::m_Ragdoll.OnValueChanged.Add(this, &RagdollSwitcher::HandleRagdollSetting);
}

void RagdollSwitcher::HandleEnabled()
{
	m_IsMonitorRunning = false;
	m_RagdollController->StandUp(false);
	m_Active = Settings::VideoSettings::m_Ragdoll.Value() && m_RootStatus && !NetworkingUtilities::IsServer();
	if (m_Active)
	{
		Subscribe();
	}
	m_RagdollController->SetEnabled(m_Active);
}

void RagdollSwitcher::HandleDisabled()
{
	if (m_Active && m_RootStatus)
	{
		m_StatusSubscriptions.End();
		m_Active = false;
	}
}

void RagdollSwitcher::HandleRagdollSetting(bool inIsOn)
{
	if (inIsOn)
	{
		// The body subscribes when it is activated the next time.
		m_Active = true;
	}
	else
	{
		HandleDisabled();
	}
}

void RagdollSwitcher::Subscribe()
{
	m_StatusSubscriptions.Add(m_RootStatus->OnDamageReceived, this, &RagdollSwitcher::HandleDamageReceived);
	m_StatusSubscriptions.Add(m_RootStatus->OnDestruction, this, &RagdollSwitcher::HandleDestruction);
	m_StatusSubscriptions.Add(m_RootStatus->OnForceReceived, this, &RagdollSwitcher::HandleForceReceived);
	m_StatusSubscriptions.Add(m_RootStatus->OnBodyPartDestroyed, this, &RagdollSwitcher::HandleBodyPartDestroyed);
}

void RagdollSwitcher::Restart()
{
	m_LastDamageType = DamageType::Script;
	for (const engine::Ref<CollisionMonitor>& monitor : m_CollisionMonitors)
	{
		if (monitor)
		{
			monitor->Restart();
		}
	}
	m_RagdollController->StandUp(false);
	m_IsMonitorRunning = false;
	m_RightLegDestroyed = false;
	m_LeftLegDestroyed = false;
}

void RagdollSwitcher::HandleDamageReceived(float inDamage, float, float, DamageType inType, const HitInfo*, bool)
{
	if (!CountsForBurst(inType))
	{
		return;
	}
	const double now = engine::Time::Now();
	m_SumDamage = inDamage + (now < m_SumDamageTimeStamp ? m_SumDamage : 0.0f);
	m_SumDamageTimeStamp = now + BURST_SECONDS;
}

void RagdollSwitcher::HandleDestruction(float, DamageType inType, const HitInfo*)
{
	m_LastDamageType = inType;
	if (m_RagdollController->RagdollActive())
	{
		return;
	}
	const EnemyDefs::ActualHumanPosition pose = FindPose();
	if (pose == EnemyDefs::ActualHumanPosition::MovingToStand || pose == EnemyDefs::ActualHumanPosition::MovingToProne)
	{
		OnChildCollisionEnter(true);
		return;
	}
	if (pose == EnemyDefs::ActualHumanPosition::LieProne)
	{
		m_RagdollController->ForceSetLayerToDead();
		return;
	}
	if (m_SumDamage / m_RootStatus->MaximumHP() > HARD_BURST)
	{
		OnChildCollisionEnter(true);
		return;
	}
	m_IsMonitorRunning = true;
	for (const engine::Ref<CollisionMonitor>& monitor : m_CollisionMonitors)
	{
		if (monitor)
		{
			monitor->TurnOn();
		}
	}
}

// Players always count as standing.
EnemyDefs::ActualHumanPosition RagdollSwitcher::FindPose() const
{
	const auto* const controller = m_RootStatus->GetComponent<HumanController>();
	return controller != nullptr && controller->MemorySpecific() != nullptr
	           ? controller->ResourcesSpecific().ActualPose.GetValue()
	           : EnemyDefs::ActualHumanPosition::Standing;
}

void RagdollSwitcher::HandleForceReceived(float inForce, const HitInfo* inHit, bool)
{
	if (inForce >= 0.0f && m_IsMonitorRunning)
	{
		// Victims of this kind of electricity float away.
		OnChildCollisionEnter(m_LastDamageType != DamageType::DissolveElectric);
		StartTask(ApplyForce(inForce, inHit != nullptr ? inHit->m_Direction : engine::Vector3()));
	}
}

void RagdollSwitcher::HandleBodyPartDestroyed(BodyBone inBone, DamageType, const HitInfo*)
{
	m_LeftLegDestroyed |= inBone == BodyBone::LeftUpperLeg || inBone == BodyBone::LeftLowerLeg;
	m_RightLegDestroyed |= inBone == BodyBone::RightUpperLeg || inBone == BodyBone::RightLowerLeg;
	if (m_RootStatus->IsDeath() && m_LeftLegDestroyed && m_RightLegDestroyed && m_IsMonitorRunning)
	{
		OnChildCollisionEnter(true);
	}
}

void RagdollSwitcher::OnChildCollisionEnter(bool inUseGravity)
{
	for (const engine::Ref<CollisionMonitor>& monitor : m_CollisionMonitors)
	{
		if (monitor)
		{
			monitor->TurnOff(inUseGravity);
		}
	}
	m_IsMonitorRunning = false;
	m_RagdollController->m_IsAlive = !m_RootStatus->IsDeath();
	m_RagdollController->SetRagdollActive(true);
}

engine::Task RagdollSwitcher::ApplyForce(float inForce, engine::Vector3 inDirection)
{
	co_await engine::NextPhysicsStep();
	if (m_ChestRigidbody)
	{
		m_ChestRigidbody->AddForce(inDirection * inForce, engine::ForceMode::VelocityChange);
	}
}
