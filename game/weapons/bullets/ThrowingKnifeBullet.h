#pragma once

#include "engine/animation/BodyBone.h"
#include "game/weapons/bullets/BulletWithEffect.h"

namespace engine
{
class AudioSource;
class LodGroup;
class ParticleSystem;
class Renderer;
class RigidBody;
} // namespace engine

class PseudoObjectLinker;

// Result of a knife throw. Stays empty if the knife has no thrower.
struct KnifeHitInfo
{
	engine::Ref<engine::SceneObject> m_TargetTransform; // root of the damageable target, or nullptr
	engine::Vector3 m_HitPoint;
	engine::BodyBone m_BoneType = engine::BodyBone::Hips;
	SoundParticleTable::Material m_Material = SoundParticleTable::Material::Default;
};

// A throwing knife. The peer that has thrown it simulates the flight, and looks ahead with ray casts. It only reports
// the hit; the server validates the report and deals the damage.
class ThrowingKnifeBullet final : public BulletWithEffect
{
public:
	engine::Event<const KnifeHitInfo&> OnKnifeHit;
	engine::Event<> OnRenderersDeactivated;
	engine::Event<> OnOwnerChanged;

	// --- The throw ---
	void SetOwnerBrain(engine::Ref<BasicBrain> inBrain) override;
	void SetProperties(float inSpeed, float inMaxDistance, float inDamage, float inFalloffDistanceMin,
	                   float inFalloffDistanceMax, float inForce, float inSecondaryDamage, float inSecondaryForce,
	                   float inCriticalDamageMultiplier);
	// Whether this peer simulates it.
	void SetIsOwner(bool inIsOwner) { m_IsOwner = inIsOwner; }
	const engine::Vector3& Velocity() const { return m_Velocity; }
	void SetVelocity(const engine::Vector3& inVelocity) { m_Velocity = inVelocity; }
	// Starts a flight; a knife can be thrown again and again. Set owner, weapon and properties before.
	void Throw(const engine::Vector3& inStart, const engine::Quaternion& inRotation, const engine::Vector3& inVelocity);
	// False for a knife that is still held in a hand.
	void SetHandleCollisionWhileEnabled(bool inValue) { m_HandleCollisionWhileEnabled = inValue; }
	void AddRelativeTorque();
	static float GetSuggestedImpulseInner(float inDistance);
	float GetSuggestedImpulseMultiplied(float inDistance) const;
	void EnablePhysics(bool inIsEnabled);
	engine::RigidBody* Rigidbody() const;
	// Length of the ray for the current frame.
	float GetRaySize() const;

	// --- Impact ---
	void StickKnife(const engine::Vector3& inContactPoint, bool inIsSynchronized);
	void PositionKnife(const engine::Vector3& inContactPoint, bool inIsSynchronized);
	void FireKnifeHitEvent() { OnKnifeHit(m_KnifeHitInfo); }
	// The knife moves along with this object from now on.
	void PseudoLink(engine::SceneObject* inParent);
	void DeactivateRenderers();
	using BulletWithEffect::CreateParticle;
	void CreateParticle(SoundParticleTable::Material inMaterial, const engine::Vector3& inPosition);
	// Server only, for a validated hit. `inDistance` is the length of the whole throw.
	void ApplyDamage(ObjectStatus& outStatus, const engine::Vector3& inPosition, engine::BodyBone inBone,
	                 float inDistance, engine::SceneObject* inOwnerRoot);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	engine::Task HandleBulletMovement(int inTaskID) override;
	bool HandleHit(const engine::Ray& inRay, const RaycastHit& inHit, bool inFliesOn, float& outSize) override;
	void TryDestroy() override;

private:
	engine::Vector3 FlightDirection() const;
	std::optional<RaycastHit> LookAhead(const engine::Ray& inRay, float inReach);
	void PlayerHitOnServer(const ObjectStatus& inStatus, const engine::Vector3& inPoint);
	void EnableRenderers(bool inIsEnabled);
	engine::Task TurnAlongVelocity();

	bool m_VelocityToForward = false;
	float m_ThrowImpulseMultiplier = 1.0f;
	engine::Ref<engine::AudioSource> m_SoundWhileMoving;
	engine::Ref<engine::ParticleSystem> m_ParticleWhileMoving;
	engine::Ref<PseudoObjectLinker> m_PseudoObjectLinker;
	engine::Ref<engine::Collider> m_TriggerCollider;

	bool m_IsOwner = true;
	bool m_HandleCollisionWhileEnabled = true;
	engine::Vector3 m_Velocity;
	std::vector<engine::Ref<engine::Renderer>> m_Renderers;
	engine::Ref<engine::LodGroup> m_LODGroup;
	KnifeHitInfo m_KnifeHitInfo;
	engine::Ref<engine::Hitbox> m_Hitbox; // hit by the last `LookAhead`
};
