#include "game/weapons/explosives/GrenadeBullet.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/ParticleSystem.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/Physics.h"
#include "game/weapons/explosives/BallisticUtilities.h"
#include "game/weapons/explosives/PeriodicDamageInRange.h"

#include <algorithm>

using engine::Vector3;

namespace
{

const engine::Registration<GrenadeBullet> GRENADE_REGISTRATION("GrenadeBullet");
const engine::Registration<GrenadeGlassDetection> GLASS_REGISTRATION("GrenadeGlassDetection");

constexpr float MAX_SPIN = 30.0f;
constexpr float DAMAGE_TO_GLASS = 100.0f;

} // namespace

void GrenadeBullet::Describe(engine::TypeDescription& outType)
{
	ExplosiveObject::Describe(outType);
	outType.Field("m_AutoExplode", &GrenadeBullet::m_AutoExplode);
	outType.Field("m_ExplodeAfterContact", &GrenadeBullet::m_ExplodeAfterContact);
	outType.Field("m_BlockExplosionDuration", &GrenadeBullet::m_BlockExplosionDuration);
	outType.Field("m_WaitBeforeThrow", &GrenadeBullet::m_WaitBeforeThrow);
	outType.Field("m_VelocityToForward", &GrenadeBullet::m_VelocityToForward);
	outType.Field("m_ThrowImpulseMultiplier", &GrenadeBullet::m_ThrowImpulseMultiplier);
	outType.Field("m_Beeps", &GrenadeBullet::m_Beeps);
	outType.Field("m_PeriodicDamage", &GrenadeBullet::m_PeriodicDamage);
	outType.Field("m_SoundWhileMoving", &GrenadeBullet::m_SoundWhileMoving);
	outType.Field("m_ParticleWhileMoving", &GrenadeBullet::m_ParticleWhileMoving);
	outType.Field("m_PlayerCollider", &GrenadeBullet::m_PlayerCollider);
}

void GrenadeBullet::SetProperties(float inSpeed, float inMaxDistance, float inDamage, float inFalloffDistanceMin,
                                  float inFalloffDistanceMax, float inForce, float inSecondaryDamage,
                                  float inSecondaryForce)
{
	SetBulletProperties({inSpeed, inMaxDistance, inDamage, inDamage, inFalloffDistanceMin, inFalloffDistanceMax,
	                     inForce, inSecondaryDamage, inSecondaryForce, 1.0f});
}

void GrenadeBullet::SetOwnerBrain(engine::Ref<BasicBrain> inBrain)
{
	if (m_PeriodicDamage)
	{
		m_PeriodicDamage->SetOwnerBrain(inBrain.Get());
	}
	ExplosiveObject::SetOwnerBrain(std::move(inBrain));
}

engine::RigidBody* GrenadeBullet::Rigidbody() const
{
	return GetComponent<engine::RigidBody>();
}

// --- Lifetime ---

void GrenadeBullet::HandleCreated()
{
	m_Collider = GetComponent<engine::Collider>();
	if (m_Beeps && m_Beeps->Clip() != nullptr)
	{
		m_PlayBeepsAfter = std::max(m_AutoExplode - m_Beeps->Clip()->Length(), 0.0f);
	}
	ExplosiveObject::HandleCreated();
}

void GrenadeBullet::HandleEnabled()
{
	ExplosiveObject::HandleEnabled();
	m_HasExploded = false;
	m_ExplodeMinTime = engine::Time::Now() + m_BlockExplosionDuration;
	if (m_HandleCollisionWhileEnabled)
	{
		EnablePhysics(true);
	}
	if (m_VelocityToForward)
	{
		StartTask(TurnAlongVelocity());
	}
	EnablePeriodicDamage(false);
}

void GrenadeBullet::HandleDisabled()
{
	ExplosiveObject::HandleDisabled();
	++m_AutoExplodeTaskID;
	++m_CollisionTaskID;
	EnablePhysics(false);
	EnablePeriodicDamage(false);
}

void GrenadeBullet::EnablePeriodicDamage(bool inIsEnabled)
{
	if (m_PeriodicDamage)
	{
		m_PeriodicDamage->SetEnabled(inIsEnabled);
	}
}

// --- Flight ---

void GrenadeBullet::EnablePhysics(bool inIsEnabled)
{
	if (engine::RigidBody* body = Rigidbody())
	{
		body->SetKinematic(!inIsEnabled);
	}
	if (m_Collider)
	{
		m_Collider->SetEnabled(inIsEnabled && m_EnableCollisionIn <= 0.0f);
		if (inIsEnabled && m_EnableCollisionIn > 0.0f)
		{
			StartTask(SwitchOnAfter(m_Collider, m_EnableCollisionIn, ++m_CollisionTaskID));
		}
	}
	if (m_PlayerCollider)
	{
		m_PlayerCollider->SetEnabled(false);
		if (inIsEnabled)
		{
			StartTask(SwitchOnAfter(m_PlayerCollider, m_BlockExplosionDuration, m_CollisionTaskID));
		}
	}
}

void GrenadeBullet::SetIgnoreCollisionFor(float inDuration)
{
	m_EnableCollisionIn = inDuration;
	if (IsEnabled() && m_Collider && m_PlayerCollider)
	{
		m_Collider->SetEnabled(false);
		m_PlayerCollider->SetEnabled(false);
		StartTask(SwitchOnAfter(m_Collider, inDuration, ++m_CollisionTaskID));
	}
}

engine::Task GrenadeBullet::SwitchOnAfter(engine::Ref<engine::Collider> inCollider, float inDelay, int inTaskID)
{
	co_await engine::Seconds(inDelay);
	if (inCollider && inTaskID == m_CollisionTaskID)
	{
		inCollider->SetEnabled(true);
	}
}

void GrenadeBullet::ApplyImpulse(const Vector3& inTarget, float inSpeed, bool inAddRandomRotation)
{
	engine::RigidBody& body = *Rigidbody();
	m_Velocity = BallisticUtilities::BallisticVelocity(Holder().Position(), inTarget, inSpeed);
	body.SetVelocity(m_Velocity);
	if (inAddRandomRotation)
	{
		const auto spin = [] { return engine::Random::Range(-MAX_SPIN, MAX_SPIN); };
		body.AddRelativeTorque({spin(), spin(), spin()}, engine::ForceMode::VelocityChange);
	}
}

float GrenadeBullet::GetSuggestedImpulse(float inDistance) const
{
	return BallisticUtilities::GetSuggestedImpulse(inDistance) * m_ThrowImpulseMultiplier;
}

engine::Task GrenadeBullet::HandleBulletMovement(int)
{
	engine::RigidBody* body = Rigidbody();
	if (m_WaitBeforeThrow > 0.0f && body != nullptr)
	{
		body->SetKinematic(true);
		co_await engine::Seconds(m_WaitBeforeThrow);
		Rigidbody()->SetKinematic(false);
	}
}

engine::Task GrenadeBullet::TurnAlongVelocity()
{
	while (IsEnabled())
	{
		const engine::RigidBody* body = Rigidbody();
		if (body != nullptr && !body->IsKinematic() && body->Velocity() != Vector3::Zero())
		{
			Holder().SetRotation(engine::Quaternion::LookRotation(body->Velocity().Normalized()));
		}
		co_await engine::NextFrame();
	}
}

// --- Fuse and contacts ---

void GrenadeBullet::DeactivateSafetyLock()
{
	if (m_AutoExplode > 0.0f)
	{
		StartTask(RunFuse(++m_AutoExplodeTaskID));
	}
}

engine::Task GrenadeBullet::RunFuse(int inTaskID)
{
	if (m_PlayBeepsAfter >= 0.0f)
	{
		StartTask(PlayBeeps(inTaskID));
	}
	co_await engine::Seconds(m_AutoExplode);
	if (inTaskID == m_AutoExplodeTaskID)
	{
		Explode(Vector3::Zero(), false);
	}
}

engine::Task GrenadeBullet::PlayBeeps(int inTaskID)
{
	if (m_PlayBeepsAfter > 0.0f)
	{
		co_await engine::Seconds(m_PlayBeepsAfter);
	}
	if (inTaskID == m_AutoExplodeTaskID)
	{
		m_Beeps->Play();
	}
}

void GrenadeBullet::HandleContact(const engine::Contact& inContact)
{
	if (!m_ExplodeAfterContact || !DoCollisionCheck(inContact.Other.Holder()))
	{
		return;
	}
	// Contacts with characters count immediately. This can't be the thrower, because the collider for players is
	// enabled with a delay.
	const bool isCharacter = dynamic_cast<const engine::CharacterController*>(&inContact.Other) != nullptr;
	if (isCharacter || engine::Time::Now() >= m_ExplodeMinTime)
	{
		Explode(inContact.Points.front(), false);
	}
}

bool GrenadeBullet::BeginExplosion(bool inIsSynchronizedExplosion)
{
	if (m_HasExploded || (IsNonOwnerAndSynchronized && !inIsSynchronizedExplosion))
	{
		return false;
	}
	m_HasExploded = true;
	++m_AutoExplodeTaskID;
	if (m_Beeps)
	{
		m_Beeps->Stop();
	}
	if (m_SoundWhileMoving)
	{
		m_SoundWhileMoving->Stop();
	}
	if (m_ParticleWhileMoving)
	{
		m_ParticleWhileMoving->StopEmitting();
	}
	return true;
}

void GrenadeBullet::Explode(const Vector3& inContactPoint, bool inIsSynchronizedExplosion)
{
	if (!BeginExplosion(inIsSynchronizedExplosion))
	{
		return;
	}
	ExplosiveObject::Explode(inContactPoint, m_Properties.FalloffDistanceMax, m_Properties.FalloffDistanceMin,
	                         inIsSynchronizedExplosion);
	EnablePhysics(false);
	EnablePeriodicDamage(true);
}

// --- Glass ---

void GrenadeGlassDetection::HandleTriggerEntered(engine::Collider& inOther)
{
	auto* status = inOther.GetComponent<ObjectStatus>();
	if (status != nullptr && inOther.Holder().Layer() == Physics::Shield)
	{
		status->DoDamage(DAMAGE_TO_GLASS, DestructionDefs::DamageType::Script, nullptr);
	}
}
