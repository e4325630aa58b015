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

// Shows a thrown thing on all peers. The one that threw it simulates it and writes down where it is; everybody else has
// a copy that flies by itself, is kept near, and waits for the word of a hit. Each throw of a pooled projectile is an
// entity of its own to the others.
class ProjectileStateBase : public engine::NetBehaviourOf<IB_ProjectilePhysicsState>
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDestroyed() override;
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;

protected:
	virtual void RegisterEvents();
	virtual void UnregisterEvents();
	// What the others are told of the throw; none when nobody threw it.
	virtual engine::TokenHandle GetProjectileStateToken() const = 0;
	virtual void OnPositionChanged_NonOwner();
	virtual void OnHitChanged_NonOwner();
	// Puts a copy right that is far off.
	virtual void SetPosition();

	// For the kinds whose projectile is a rigid body.
	engine::TokenHandle MakeToken(const engine::Vector3& inVelocity) const;
	void TakeOwner(bool inMustHaveOne);
	// As it left the hand.
	void TakePhysics(const GrenadeProjectileStateToken& inToken);
	void FollowVelocity();
	bool IsOffBy(float inDistance) const;

	engine::Ref<Bullet> m_Bullet;
	bool m_IsOwner = false; // of the latest entity

private:
	void HandleActivated(PooledComponentBase&);
	void HandleDeactivated(PooledComponentBase&);
	void HandleBulletHit(Bullet&, const DestructionDefs::RaycastHit*, bool);
	void CheckWaitingHit();
};
