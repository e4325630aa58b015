/*
 * Switches a pooled physics object on with a starting velocity, and off again. Activate prepares
 * the body, shows the object, runs the base class's part and then starts the optional timer.
 * Deactivate hides the object before the base class's part.
 */
#include "game/core/PooledRigidbody.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"

namespace
{
const engine::Registration<PooledRigidbody> REGISTRATION("PooledRigidbody");
const engine::Registration<PooledRigidbody_Wrapper> WRAPPER_REGISTRATION("PooledRigidbody_Wrapper");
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
	if (m_IsActivated)
	{
		return;
	}
	engine::RigidBody* body = Rigidbody();
	if (body != nullptr && !body->IsKinematic())
	{
		// Turned from the object's directions into the world's before the character's motion is
		// added: 5 forward and 2 from a character moving the same way give 7.
		engine::Vector3 velocity = Holder().TransformDirection(m_InitialVelocity);
		if (m_CharacterController)
		{
			velocity += m_CharacterController->Velocity();
		}
		body->SetVelocity(velocity);
	}
	Holder().SetActive(true);
	PooledComponent::Activate();
	// Zero or less starts no timer.
	if (m_ReturnToPoolAfter > 0.0f)
	{
		StartTask(DeactivateAfter(m_ReturnToPoolAfter));
	}
}

void PooledRigidbody::Deactivate(bool inReturnToPool)
{
	if (m_IsActivated)
	{
		Holder().SetActive(false);
	}
	PooledComponent::Deactivate(inReturnToPool);
}

void PooledRigidbody::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ReturnToPoolAfter", &PooledRigidbody::m_ReturnToPoolAfter);
	outType.Field("m_InitialVelocity", &PooledRigidbody::m_InitialVelocity);
}
