#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Collider;
class RigidBody;
} // namespace engine

// Body part that came off: it falls, sinks into the ground and returns to its parent, to be used again.
class GorePiece final : public engine::Component
{
public:
	engine::Ref<engine::SceneObject> m_Parent; // nullptr: the piece is destroyed instead of reused

	void EndPiece();

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void StartDestruction(engine::SceneObject* inParent);
	void ForceReturn();

private:
	engine::Task Sink();
	void SwitchPhysics(bool inIsOn);

	float m_TimeToPhysOff = 5.0f;
	float m_TimeToDestruction = 2.0f;
	std::vector<engine::Ref<engine::Collider>> m_Colliders;
	std::vector<engine::Ref<engine::RigidBody>> m_Bodies;
};
