#pragma once

#include "engine/net/NetBehaviour.h"
#include "game/net/schema/ProjectileStates.h"

class Bullet;
class PooledComponentBase;
struct GrenadeProjectileStateToken;

namespace DestructionDefs
{
struct RaycastHit;
}

// Replicates a thrown projectile. The peer that threw it simulates it. The copies on all other peers fly by themselves
// (dead reckoning, extrapolation), are corrected when they drift, and wait for the owner to confirm a hit. Each throw
// of a pooled projectile is an entity of its own.
class ProjectileStateBase : public engine::NetBehaviourOf<IB_ProjectilePhysicsState>
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;

protected:
	virtual void RegisterEvents();
	// The spawn data of the throw; nullptr if the thrower is unknown.
	virtual engine::TokenHandle GetProjectileStateToken() const = 0;
	virtual void OnPositionChanged_NonOwner();
	virtual void OnHitChanged_NonOwner();
	// Corrects a copy that has drifted too far.
	virtual void SetPosition();

	// For projectiles that are rigid bodies.
	engine::TokenHandle MakeToken(const engine::Vector3& inVelocity) const;
	void TakeOwner(bool inMustHaveOne);
	// Applies the pose and velocity of the throw.
	void TakePhysics(const GrenadeProjectileStateToken& inToken);
	void FollowVelocity();
	bool IsOffBy(float inDistance) const;

	engine::Ref<Bullet> m_Bullet;
	bool m_IsOwner = false; // whether this peer owns the latest entity

private:
	void HandleActivated(PooledComponentBase&);
	void HandleDeactivated(PooledComponentBase&);
	void HandleBulletHit(Bullet&, const DestructionDefs::RaycastHit*, bool);
	void CheckWaitingHit();
};
