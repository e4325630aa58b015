#pragma once

#include "game/core/pools/PooledSceneObject.h"

#include "engine/maths/Vector.h"

namespace engine
{
class CharacterController;
class Collider;
class RigidBody;
} // namespace engine

// Something that is thrown out and falls: a shell casing, a dropped weapon.
class PooledRigidbody : public PooledSceneObject
{
public:
	engine::Vector3 m_InitialVelocity{0.0f, 1.0f, 0.0f}; // as the object is turned
	// Whoever throws it; his own speed is added.
	engine::Ref<engine::CharacterController> m_CharacterController;

	engine::RigidBody* Rigidbody() const;
	std::vector<engine::Collider*> Colliders() const;

	void Activate() override;

	static void Describe(engine::TypeDescription& outType);
};

class PooledRigidbody_Wrapper final : public PooledRigidbody
{
};
