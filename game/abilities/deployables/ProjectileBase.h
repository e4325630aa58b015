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

// What an ability leaves in the world: a canister, a mine, a gun. It lives for a while and ends in an explosion, which
// is only a show unless a kind makes more of it. Copies on clients wait for the server's.
class ProjectileBase : public engine::Component
{
public:
	static constexpr float CheckSphereRadius = 0.25f;
	static constexpr float HeadOffset = 0.2f;

	engine::Event<> OnExplosion;
	// When it may be taken away.
	engine::Event<> OnDelayedDeactivation;

	// Where something may leave the hand: at the point itself, or just below the camera when that is inside a wall.
	static engine::Vector3 CheckProjectileCollision(const engine::Vector3& inTargetPosition,
	                                                const engine::SceneObject& inCamera);

	virtual void ActivateMovement() {}
	virtual void SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side inSide);
	// Counted from its activation.
	void SetAutoExplodeAfter(float inSeconds) { m_AutoExplodeAfter = inSeconds; }
	bool IsNonOwnerAndSynchronized() const { return m_IsNonOwnerAndSynchronized; }
	void SetIsNonOwnerAndSynchronized(bool inValue);
	// Synchronised: the server says so.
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
	// In place of the time that is left.
	void ExplodeIn(float inSeconds) { StartTask(ExplodeAfter(inSeconds, ++m_ProjectileTaskID)); }
	void ShowRenderers(bool inShow);

	engine::Ref<engine::Collider> m_Collider; // for those that wake it when they fly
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
	engine::Ref<engine::SceneObject> m_Projectile; // what is seen of it
	engine::Template m_Explosion;
	float m_AutoExplodeAfter = 5.0f;
	float m_DeactivateAfterExplosion = 5.0f;
	std::vector<engine::Ref<engine::Renderer>> m_Renderers;

	engine::Ref<engine::ParticleSystem> m_MainParticleSystem;
	std::vector<engine::Ref<PeriodicDamageInRange>> m_PeriodicDamages;
	engine::Ref<HumanBrain> m_HumanBrain;
	bool m_IsNonOwnerAndSynchronized = false;
};

// Thrown ahead, heals where it lies.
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

// Stays with its user and heals around him for as long as he lives.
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
	float m_PushForce = 2.5f; // it does not fly

	engine::Ref<ObjectStatus> m_ObjectStatus; // its user's
};
