#include "game/abilities/deployables/ProjectileBase.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/ParticleSystem.h"
#include "game/abilities/effects/HealingObject.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/Physics.h"
#include "game/weapons/explosives/PeriodicDamageInRange.h"

using engine::SceneObject;
using engine::Vector3;

namespace
{

const engine::Registration<HealProjectile> HEAL_PROJECTILE("HealProjectile");
const engine::Registration<HealSticky> HEAL_STICKY("HealSticky");

constexpr float EFFECT_AFTER = 0.5f;
constexpr float SOUND_SECONDS = 1.0f;
constexpr float SOUND_VOLUME = 0.5f;
constexpr float EXPLOSION_SECONDS = 5.0f;

} // namespace

void ProjectileBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MovingSource", &ProjectileBase::m_MovingSource);
	outType.Field("m_Projectile", &ProjectileBase::m_Projectile);
	outType.Field("m_Explosion", &ProjectileBase::m_Explosion);
	outType.Field("m_AutoExplodeAfter", &ProjectileBase::m_AutoExplodeAfter);
	outType.Field("m_Collider", &ProjectileBase::m_Collider);
	outType.Field("m_Speed", &ProjectileBase::m_Speed);
	outType.Field("m_DeactivateAfterExplosion", &ProjectileBase::m_DeactivateAfterExplosion);
	outType.Field("m_Renderers", &ProjectileBase::m_Renderers);
}

Vector3 ProjectileBase::CheckProjectileCollision(const Vector3& inTargetPosition, const SceneObject& inCamera)
{
	const bool isInWall =
	    !engine::PhysicsWorld::OverlapSphere(inTargetPosition, CheckSphereRadius, Physics::Obstacles).empty();
	return isInWall ? inCamera.Position() - Vector3::Up() * HeadOffset : inTargetPosition;
}

// --- Lifetime ---

void ProjectileBase::HandleCreated()
{
	m_MainParticleSystem = GetComponentInChildren<engine::ParticleSystem>(true);
	for (PeriodicDamageInRange* area : Holder().GetComponentsInChildren<PeriodicDamageInRange>(true))
	{
		m_PeriodicDamages.emplace_back(area);
	}
}

void ProjectileBase::HandleEnabled()
{
	if (m_Projectile)
	{
		m_Projectile->SetActive(true);
	}
	ShowRenderers(true);
	const int id = ++m_ProjectileTaskID;
	StartTask(StartProjectileEffectAfter(EFFECT_AFTER, id));
	StartTask(ExplodeAtEndOfLife(id));
	StartTask(RaiseSound(id));
}

void ProjectileBase::HandleDisabled()
{
	if (m_MovingSource)
	{
		m_MovingSource->Stop();
	}
}

void ProjectileBase::ShowRenderers(bool inShow)
{
	for (const engine::Ref<engine::Renderer>& renderer : m_Renderers)
	{
		if (renderer)
		{
			renderer->SetEnabled(inShow);
		}
	}
}

void ProjectileBase::SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side)
{
	SetOwnerToPeriodicDamage(inBrain);
	m_HumanBrain = inBrain;
}

void ProjectileBase::SetOwnerToPeriodicDamage(HumanBrain* inBrain)
{
	for (const engine::Ref<PeriodicDamageInRange>& area : m_PeriodicDamages)
	{
		if (area)
		{
			area->SetOwnerBrain(inBrain);
		}
	}
}

void ProjectileBase::SetIsNonOwnerAndSynchronized(bool inValue)
{
	m_IsNonOwnerAndSynchronized = inValue;
	if (inValue)
	{
		SetOwnerToPeriodicDamage(nullptr);
	}
}

engine::Task ProjectileBase::StartProjectileEffectAfter(float, int)
{
	co_return;
}

engine::Task ProjectileBase::RaiseSound(int inTaskID)
{
	if (!m_MovingSource)
	{
		co_return;
	}
	const double start = engine::Time::Now();
	float share = 0.0f;
	m_MovingSource->SetVolume(0.0f);
	m_MovingSource->Play();
	while (share < 1.0f && inTaskID == m_ProjectileTaskID && m_MovingSource)
	{
		share = engine::Clamp01(static_cast<float>(engine::Time::Now() - start) / SOUND_SECONDS);
		m_MovingSource->SetVolume(share * SOUND_VOLUME);
		co_await engine::NextFrame();
	}
}

void ProjectileBase::HandleTriggerEntered(engine::Collider& inOther)
{
	if (IsValidLayer(inOther.Holder().Layer()))
	{
		HandleTriggerEnter(inOther.Holder());
	}
}

bool ProjectileBase::IsValidLayer(int inLayer) const
{
	return inLayer != Physics::IgnoreRaycast && inLayer != Physics::Player;
}

// --- Explosion ---

engine::Task ProjectileBase::ExplodeAtEndOfLife(int inTaskID)
{
	// The lifetime may still be set after the activation, so it is read again each frame.
	const double start = engine::Time::Now();
	engine::Until isOver([this, start, inTaskID] {
		return inTaskID != m_ProjectileTaskID || engine::Time::Now() >= start + m_AutoExplodeAfter;
	});
	co_await engine::NextFrame();
	co_await isOver;
	if (inTaskID == m_ProjectileTaskID)
	{
		Explode(inTaskID, false);
	}
}

engine::Task ProjectileBase::ExplodeAfter(float inSeconds, int inTaskID)
{
	co_await engine::Seconds(inSeconds);
	if (inTaskID == m_ProjectileTaskID)
	{
		Explode(inTaskID, false);
	}
}

void ProjectileBase::Explode(int inTaskID, bool inIsSynchronized)
{
	if (m_IsNonOwnerAndSynchronized && !inIsSynchronized)
	{
		return;
	}
	m_WantMove = false;
	if (m_Projectile)
	{
		m_Projectile->SetActive(false);
	}
	ShowRenderers(false);
	if (m_Explosion)
	{
		m_Explosion.Instantiate(Holder().Position(), {})->DestroyAfter(EXPLOSION_SECONDS);
	}
	if (m_MainParticleSystem)
	{
		m_MainParticleSystem->Stop();
	}
	if (m_MovingSource)
	{
		m_MovingSource->Stop();
	}
	StartTask(DeactivateLater(inTaskID));
	OnExplosion();
}

engine::Task ProjectileBase::DeactivateLater(int inTaskID)
{
	co_await engine::Seconds(m_DeactivateAfterExplosion);
	if (inTaskID != m_ProjectileTaskID)
	{
		co_return;
	}
	OnDelayedDeactivation();
	if (!m_IsNonOwnerAndSynchronized)
	{
		Holder().SetActive(false);
	}
}

// --- Healing ---

void HealProjectile::Describe(engine::TypeDescription& outType)
{
	ProjectileBase::Describe(outType);
	outType.Field("m_ParticleSystem", &HealProjectile::m_ParticleSystem);
	outType.Field("m_PushForce", &HealProjectile::m_PushForce);
}

void HealProjectile::ActivateMovement()
{
	if (auto* body = GetComponent<engine::RigidBody>())
	{
		body->AddForce(Holder().Forward() * m_PushForce, engine::ForceMode::VelocityChange);
	}
}

void HealProjectile::SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side inSide)
{
	ProjectileBase::SetOwner(inBrain, inSide);
	GetComponent<HealingObject>()->SetSide(inSide);
}

engine::Task HealProjectile::StartProjectileEffectAfter(float, int)
{
	co_await engine::Seconds(2.0f);
	if (m_ParticleSystem)
	{
		m_ParticleSystem->Play();
	}
}

void HealSticky::Describe(engine::TypeDescription& outType)
{
	ProjectileBase::Describe(outType);
	outType.Field("m_ParticleSystem", &HealSticky::m_ParticleSystem);
	outType.Field("m_PushForce", &HealSticky::m_PushForce);
}

void HealSticky::SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side inSide)
{
	ProjectileBase::SetOwner(inBrain, inSide);
	if (inBrain == nullptr)
	{
		return;
	}
	Holder().SetParent(inBrain->Memory().RootTransform.Get(), engine::KeepPose::Reset);
	m_ObjectStatus = inBrain->Memory().ObjectStatus;
	if (m_ObjectStatus)
	{
		m_ObjectStatus->OnDestruction.Add(this, &HealSticky::HandleOwnersDeath);
	}
	auto& healing = *GetComponent<HealingObject>();
	healing.SetSide(inSide);
	healing.SetEnabled(true);
}

void HealSticky::HandleOwnersDeath(float, DestructionDefs::DamageType, const HitInfo*)
{
	m_ObjectStatus->OnDestruction.Remove(this, &HealSticky::HandleOwnersDeath);
	GetComponent<HealingObject>()->SetEnabled(false);
	if (m_ParticleSystem)
	{
		m_ParticleSystem->Stop();
	}
	ProjectileBase::Explode(true);
}

engine::Task HealSticky::StartProjectileEffectAfter(float, int)
{
	if (m_ParticleSystem)
	{
		m_ParticleSystem->Play();
	}
	co_return;
}
