#pragma once

#include "engine/animation/BodyBone.h"
#include "engine/core/Component.h"
#include "engine/core/Subscriptions.h"
#include "engine/maths/Vector.h"
#include "game/defs/characters/DestructionDefs.h"

#include <vector>

namespace engine
{
class RigidBody;
}

class CollisionMonitor;
class HumanStatus;
class RagdollController;
struct HitInfo;

namespace EnemyDefs
{
enum class ActualHumanPosition : int;
}

// Decides when a dying human becomes a ragdoll: at the first contact while falling, or immediately after heavy damage.
// Servers have no ragdolls.
class RagdollSwitcher : public engine::Component
{
public:
	const std::vector<engine::Ref<CollisionMonitor>>& CollisionMonitors() const { return m_CollisionMonitors; }
	// Call it before the model is activated.
	void SetRootStatus(engine::Ref<HumanStatus> inRootStatus);

	// For a pooled body that is reused.
	virtual void Restart();
	// Switches to the ragdoll immediately.
	void OnChildCollisionEnter(bool inUseGravity);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	using DamageType = DestructionDefs::DamageType;

	void Subscribe();
	void HandleRagdollSetting(bool inIsOn);
	void HandleDamageReceived(float inDamage, float inRemainingSP, float inRemainingHP, DamageType inType,
	                          const HitInfo* inHit, bool inIsTransferred);
	void HandleDestruction(float inRemainingHP, DamageType inType, const HitInfo* inHit);
	void HandleForceReceived(float inForce, const HitInfo* inHit, bool inIsTransferred);
	void HandleBodyPartDestroyed(engine::BodyBone inBone, DamageType inType, const HitInfo* inHit);
	EnemyDefs::ActualHumanPosition FindPose() const;
	engine::Task ApplyForce(float inForce, engine::Vector3 inDirection);

	std::vector<engine::Ref<CollisionMonitor>> m_CollisionMonitors;
	engine::Ref<RagdollController> m_RagdollController;
	engine::Ref<HumanStatus> m_RootStatus;
	engine::Subscriptions m_StatusSubscriptions;
	engine::Ref<engine::RigidBody> m_ChestRigidbody;

	bool m_IsMonitorRunning = false;
	DamageType m_LastDamageType = DamageType::Script;
	bool m_RightLegDestroyed = false;
	bool m_LeftLegDestroyed = false;
	// Sum of damage in quick succession.
	double m_SumDamageTimeStamp = 0.0;
	float m_SumDamage = 0.0f;
	bool m_Active = false; // subscribed, or will be when next enabled
};
