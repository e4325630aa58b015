#pragma once

#include "game/weapons/explosives/ExplosiveObject.h"

namespace engine
{
class AudioSource;
class ParticleSystem;
class RigidBody;
} // namespace engine

class PeriodicDamageInRange;

// Flies by the laws of physics and blows up when its fuse has burnt down, or when it touches something. Whoever throws
// it takes it from a pool, gives it its properties, activates it, pushes it and releases the safety lock.
class GrenadeBullet : public ExplosiveObject
{
public:
	void SetProperties(float inSpeed, float inMaxDistance, float inDamage, float inFalloffDistanceMin,
	                   float inFalloffDistanceMax, float inForce, float inSecondaryDamage, float inSecondaryForce);
	void SetOwnerBrain(engine::Ref<BasicBrain> inBrain) override;
	// Seconds from the release to the explosion; 0 or less: it has no fuse.
	float AutoExplode() const { return m_AutoExplode; }
	void SetAutoExplode(float inSeconds) { m_AutoExplode = inSeconds; }
	// How it left the hand, for the other peers.
	const engine::Vector3& Velocity() const { return m_Velocity; }
	void SetVelocity(const engine::Vector3& inVelocity) { m_Velocity = inVelocity; }
	// Off for one that somebody still holds.
	void SetHandleCollisionWhileEnabled(bool inValue) { m_HandleCollisionWhileEnabled = inValue; }

	void DeactivateSafetyLock();
	// To the target, at the speed along the straight line.
	void ApplyImpulse(const engine::Vector3& inTarget, float inSpeed, bool inAddRandomRotation);
	float GetSuggestedImpulse(float inDistance) const;
	void EnablePhysics(bool inIsEnabled);
	// So that it leaves the hand that throws it.
	void SetIgnoreCollisionFor(float inDuration);
	float BlockExplosionDuration() const { return m_BlockExplosionDuration; }
	engine::RigidBody* Rigidbody() const;

	using ExplosiveObject::Explode;
	void Explode(const engine::Vector3& inContactPoint, bool inIsSynchronizedExplosion) override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleContactBegan(const engine::Contact& inContact) override { HandleContact(inContact); }
	void HandleContactStays(const engine::Contact& inContact) override { HandleContact(inContact); }

protected:
	engine::Task HandleBulletMovement(int inTaskID) override;
	// Whether touching it sets the grenade off.
	virtual bool DoCollisionCheck(const engine::SceneObject&) { return true; }

	// False when it has gone off already, or when that is the business of another peer. Touching two things at once
	// must not set it off twice.
	bool BeginExplosion(bool inIsSynchronizedExplosion);

private:
	void HandleContact(const engine::Contact& inContact);
	void EnablePeriodicDamage(bool inIsEnabled);
	engine::Task BurnDown(int inTaskID);
	engine::Task PlayBeeps(int inTaskID);
	engine::Task SwitchOnAfter(engine::Ref<engine::Collider> inCollider, float inDelay, int inTaskID);
	engine::Task TurnAlongVelocity();

	float m_AutoExplode = 2.0f;
	bool m_ExplodeAfterContact = true;
	float m_BlockExplosionDuration = 0.4f;
	float m_WaitBeforeThrow = -1.0f;
	bool m_VelocityToForward = false;
	float m_ThrowImpulseMultiplier = 1.0f;
	engine::Ref<engine::AudioSource> m_Beeps;
	engine::Ref<PeriodicDamageInRange> m_PeriodicDamage;
	engine::Ref<engine::AudioSource> m_SoundWhileMoving;
	engine::Ref<engine::ParticleSystem> m_ParticleWhileMoving;
	engine::Ref<engine::Collider> m_PlayerCollider; // what touches players

	engine::Ref<engine::Collider> m_Collider;
	engine::Vector3 m_Velocity;
	bool m_HasExploded = false;
	bool m_HandleCollisionWhileEnabled = true;
	float m_PlayBeepsAfter = -1.0f; // of the template's fuse
	float m_EnableCollisionIn = 0.0f;
	double m_ExplodeMinTime = 0.0; // game time
	int m_AutoExplodeTaskID = 0;
	int m_CollisionTaskID = 0;
};

// Breaks the panes that a grenade flies through.
class GrenadeGlassDetection final : public engine::Component
{
public:
	void HandleTriggerEntered(engine::Collider& inOther) override;
};
