#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

namespace engine
{
class RigidBody;
} // namespace engine

class RagdollSwitcher;

// Feels, on a bone of somebody who has just died, for the first thing that the bone touches while it falls.
class CollisionMonitor final : public engine::Component
{
public:
	void TurnOn();
	void TurnOff(bool inUseGravity);
	// For a new life.
	void Restart();

	void HandleCreated() override;
	void HandleTriggerEntered(engine::Collider& inOther) override;

	static void Describe(engine::TypeDescription& outType);

private:
	// As much as the collider has of them: a box three, a capsule radius and height, a sphere its radius.
	engine::Vector3 GetOriginalValues() const;
	void SetSize(const engine::Vector3& inValues);
	engine::Task WatchHeight();

	engine::Ref<RagdollSwitcher> m_RagdollSwitcher;
	int m_RagdollLayer = 24;
	bool m_MonitorYPosition = false; // also when it comes down to the model's feet
	int m_OriginalLayer = 0;
	engine::Ref<engine::Collider> m_Collider;
	engine::Ref<engine::RigidBody> m_Rigidbody;
	bool m_IsEnabled = false;
	engine::Vector3 m_OriginalValues;
};
