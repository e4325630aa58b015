#pragma once

#include "game/core/pools/PooledSceneObject.h"

#include "engine/maths/Vector.h"

namespace engine
{
class CharacterController;
class Collider;
class RigidBody;
} // namespace engine

// Pooled physics object that is ejected and falls, such as a shell casing or a dropped weapon.
class PooledRigidbody : public PooledSceneObject
{
public:
	engine::Vector3 m_InitialVelocity{0.0f, 1.0f, 0.0f}; // in the object's local coordinates
	// The character that ejects it; its velocity is added.
	engine::Ref<engine::CharacterController> m_CharacterController;

	engine::RigidBody* Rigidbody() const;
	std::vector<engine::Collider*> Colliders() const;

	void Activate() override;

	static void Describe(engine::TypeDescription& outType);
};

class PooledRigidbody_Wrapper final : public PooledRigidbody
{
};
