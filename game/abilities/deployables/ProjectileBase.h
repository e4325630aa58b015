#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "game/defs/match/MultiplayerDefs.h"

#include <vector>

namespace engine
{
class AudioSource;
class Collider;
class ParticleSystem;
class Renderer;
class RigidBody;
} // namespace engine

namespace DestructionDefs
{
enum class DamageType : int;
}

class HealingObject;
class HumanBrain;
class ObjectStatus;
class PeriodicDamageInRange;
struct HitInfo;

// Base of the objects that abilities deploy: canister, mine, sentry gun. Explodes at the end of its lifetime; the
// explosion is cosmetic unless a subclass adds damage. Copies on clients explode only when the server's object does.
class ProjectileBase : public engine::Component
{
public:
	static constexpr float CheckSphereRadius = 0.25f;
	static constexpr float HeadOffset = 0.2f;

	engine::Event<> OnExplosion;
	// Raised some seconds after the explosion, when the object can be removed.
	engine::Event<> OnDelayedDeactivation;

	// Returns the launch position: `inTargetPosition`, or a point just below the camera if that is inside a wall.
	static engine::Vector3 CheckProjectileCollision(const engine::Vector3& inTargetPosition,
	                                                const engine::SceneObject& inCamera);

	virtual void ActivateMovement() {}
	virtual void SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side inSide);
	// Counted from its activation.
	void SetAutoExplodeAfter(float inSeconds) { m_AutoExplodeAfter = inSeconds; }
	bool IsNonOwnerAndSynchronized() const { return m_IsNonOwnerAndSynchronized; }
	void SetIsNonOwnerAndSynchronized(bool inValue);
	// `inIsSynchronized`: the server has decided it, so that a client's copy explodes as well.
	void Explode(bool inIsSynchronized) { Explode(++m_ProjectileTaskID, inIsSynchronized); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleTriggerEntered(engine::Collider& inOther) override;

protected:
	virtual void Explode(int inTaskID, bool inIsSynchronized);
	virtual engine::Task StartProjectileEffectAfter(float inSeconds, int inTaskID);
	virtual void HandleTriggerEnter(engine::SceneObject&) {}
	virtual bool IsValidLayer(int inLayer) const;

	HumanBrain* Owner() const { return m_HumanBrain.Get(); }
	// Replaces the remaining lifetime.
	void ExplodeIn(float inSeconds) { StartTask(ExplodeAfter(inSeconds, ++m_ProjectileTaskID)); }
	void ShowRenderers(bool inShow);

	engine::Ref<engine::Collider> m_Collider; // enabled in flight by some subclasses
	float m_Speed = 3.0f;
	int m_ProjectileTaskID = 0;
	bool m_WantMove = false;

private:
	engine::Task ExplodeAtEndOfLife(int inTaskID);
	engine::Task ExplodeAfter(float inSeconds, int inTaskID);
	engine::Task RaiseSound(int inTaskID);
	engine::Task DeactivateLater(int inTaskID);
	void SetOwnerToPeriodicDamage(HumanBrain* inBrain);

	engine::Ref<engine::AudioSource> m_MovingSource;
	engine::Ref<engine::SceneObject> m_Projectile; // visible part, hidden by the explosion
	engine::Template m_Explosion;
	float m_AutoExplodeAfter = 5.0f;
	float m_DeactivateAfterExplosion = 5.0f;
	std::vector<engine::Ref<engine::Renderer>> m_Renderers;

	engine::Ref<engine::ParticleSystem> m_MainParticleSystem;
	std::vector<engine::Ref<PeriodicDamageInRange>> m_PeriodicDamages;
	engine::Ref<HumanBrain> m_HumanBrain;
	bool m_IsNonOwnerAndSynchronized = false;
};

// Thrown canister that heals its side where it lies.
class HealProjectile final : public ProjectileBase
{
public:
	void ActivateMovement() override;
	void SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side inSide) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	engine::Task StartProjectileEffectAfter(float inSeconds, int inTaskID) override;

private:
	engine::Ref<engine::ParticleSystem> m_ParticleSystem;
	float m_PushForce = 2.5f; // metres a second
};

// Attached to its user: heals their side around them. Ends early if the user dies.
class HealSticky final : public ProjectileBase
{
public:
	void SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side inSide) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	engine::Task StartProjectileEffectAfter(float inSeconds, int inTaskID) override;

private:
	void HandleOwnersDeath(float, DestructionDefs::DamageType, const HitInfo*);

	engine::Ref<engine::ParticleSystem> m_ParticleSystem;
	float m_PushForce = 2.5f; // unused

	engine::Ref<ObjectStatus> m_ObjectStatus; // of its user
};
