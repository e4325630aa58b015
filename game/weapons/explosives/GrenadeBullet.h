#pragma once

#include "game/weapons/explosives/ExplosiveObject.h"

namespace engine
{
class AudioSource;
class ParticleSystem;
class RigidBody;
} // namespace engine

class PeriodicDamageInRange;

// A grenade: a rigid body that explodes when its fuse has burnt down or, for some, on contact. The thrower takes it
// from an object pool, sets its properties, activates it, applies an impulse and releases the safety lock.
class GrenadeBullet : public ExplosiveObject
{
public:
	void SetProperties(float inSpeed, float inMaxDistance, float inDamage, float inFalloffDistanceMin,
	                   float inFalloffDistanceMax, float inForce, float inSecondaryDamage, float inSecondaryForce);
	void SetOwnerBrain(engine::Ref<BasicBrain> inBrain) override;
	// The fuse: seconds from the release of the safety lock to the explosion. 0 or less: no fuse.
	void SetAutoExplode(float inSeconds) { m_AutoExplode = inSeconds; }
	// The launch velocity, for the other peers.
	const engine::Vector3& Velocity() const { return m_Velocity; }
	void SetVelocity(const engine::Vector3& inVelocity) { m_Velocity = inVelocity; }
	// False for a grenade that is still held in a hand.
	void SetHandleCollisionWhileEnabled(bool inValue) { m_HandleCollisionWhileEnabled = inValue; }

	void DeactivateSafetyLock();
	// Throws the grenade at the target. `inSpeed` is the average speed along the straight line.
	void ApplyImpulse(const engine::Vector3& inTarget, float inSpeed, bool inAddRandomRotation);
	float GetSuggestedImpulse(float inDistance) const;
	void EnablePhysics(bool inIsEnabled);
	// Disables collisions for some seconds, so that the grenade doesn't hit the hand that throws it.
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

	// --- Not called yet ---
	float AutoExplode() const { return m_AutoExplode; }

protected:
	engine::Task HandleBulletMovement(int inTaskID) override;
	// Whether contact with this object makes the grenade explode.
	virtual bool DoCollisionCheck(const engine::SceneObject&) { return true; }

	// Returns false if the grenade has exploded already, or if another peer decides about it. Contacts with two objects
	// at once must not cause two explosions.
	bool BeginExplosion(bool inIsSynchronizedExplosion);

private:
	void HandleContact(const engine::Contact& inContact);
	void EnablePeriodicDamage(bool inIsEnabled);
	engine::Task RunFuse(int inTaskID);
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
	engine::Ref<engine::Collider> m_PlayerCollider; // for contacts with players

	engine::Ref<engine::Collider> m_Collider;
	engine::Vector3 m_Velocity;
	bool m_HasExploded = false;
	bool m_HandleCollisionWhileEnabled = true;
	float m_PlayBeepsAfter = -1.0f; // seconds, for the template's fuse; -1: never
	float m_EnableCollisionIn = 0.0f;
	double m_ExplodeMinTime = 0.0; // game time
	int m_AutoExplodeTaskID = 0;
	int m_CollisionTaskID = 0;
};

// Breaks glass panes that a grenade flies through.
class GrenadeGlassDetection final : public engine::Component
{
public:
	void HandleTriggerEntered(engine::Collider& inOther) override;
};
