#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"
#include "game/core/scene/Physics.h"

namespace engine
{
class RigidBody;
} // namespace engine

class RagdollSwitcher;

// Detects the first contact of a dying character's bone while it falls.
class CollisionMonitor final : public engine::Component
{
public:
	void TurnOn();
	void TurnOff(bool inUseGravity);
	// For a respawn.
	void Restart();

	void HandleCreated() override;
	void HandleDisabled() override;
	void HandleTriggerEntered(engine::Collider& inOther) override;

	static void Describe(engine::TypeDescription& outType);

private:
	// Dimensions of the collider: size of a box, radius and height of a capsule, radius of a sphere.
	engine::Vector3 GetOriginalValues() const;
	void SetSize(const engine::Vector3& inValues);
	engine::Task WatchHeight();

	engine::Ref<RagdollSwitcher> m_RagdollSwitcher;
	int m_RagdollLayer = Physics::DynamicMedium;
	bool m_MonitorYPosition = false; // reaching the height of the feet also counts
	int m_OriginalLayer = 0;
	engine::Ref<engine::Collider> m_Collider;
	engine::Ref<engine::RigidBody> m_Rigidbody;
	bool m_IsEnabled = false;
	engine::Vector3 m_OriginalValues;
};
