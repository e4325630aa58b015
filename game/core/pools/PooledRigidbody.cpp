/*
 * Sets the starting velocity of a body, then lets the base class show the object and start its
 * return timer.
 */
#include "game/core/pools/PooledRigidbody.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"

namespace
{
const engine::Registration<PooledRigidbody> POOLED_RIGIDBODY_REGISTRATION("PooledRigidbody");
const engine::Registration<PooledRigidbody_Wrapper> POOLED_RIGIDBODY_WRAPPER_REGISTRATION("PooledRigidbody_Wrapper");
} // namespace

engine::RigidBody* PooledRigidbody::Rigidbody() const
{
	return GetComponent<engine::RigidBody>();
}

std::vector<engine::Collider*> PooledRigidbody::Colliders() const
{
	return Holder().GetComponents<engine::Collider>();
}

void PooledRigidbody::Activate()
{
	// A repeated call must not reset the velocity of a body in flight.
	if (m_IsActivated)
	{
		return;
	}
	engine::RigidBody* body = Rigidbody();
	if (body != nullptr && !body->IsKinematic())
	{
		// With the default velocity, an unrotated object and a character moving at (2, 0, 0), the
		// body starts at (2, 1, 0).
		engine::Vector3 velocity = Holder().TransformDirection(m_InitialVelocity);
		if (m_CharacterController)
		{
			velocity += m_CharacterController->Velocity();
		}
		body->SetVelocity(velocity);
	}
	PooledSceneObject::Activate();
}

void PooledRigidbody::Describe(engine::TypeDescription& outType)
{
	// Keeps the base class's return time among the described fields.
	PooledSceneObject::Describe(outType);
	outType.Field("m_InitialVelocity", &PooledRigidbody::m_InitialVelocity);
}
