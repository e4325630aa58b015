#pragma once

#include "engine/physics/Collider.h"

namespace engine
{

// Character controller: an upright capsule that game code moves through the world. It slides along walls, climbs steps
// and slopes, and stands on the ground. For triggers, ray casts and rigid bodies it is a solid collider; a rigid body
// in its way blocks it and gets a contact event. Setting the object's position teleports it.
class CharacterController final : public Collider
{
public:
	// Includes the caps; treated as at least twice the radius.
	float Height() const { return m_Height; }
	void SetHeight(float inHeight);
	float Radius() const { return m_Radius; }
	void SetRadius(float inRadius);
	// Degrees; steeper ground stops it.
	float SlopeLimit() const { return m_SlopeLimit; }
	float StepOffset() const { return m_StepOffset; }

	// Moves the object as far as colliders allow, and returns IsGrounded(). Can be called several times per frame. Does
	// nothing while disabled.
	bool Move(const Vector3& inDisplacement);
	// Call it once per frame. Moves at a horizontal velocity and applies gravity.
	bool SimpleMove(const Vector3& inVelocity);

	// Actual velocity of the last move; zero after a move by nothing.
	const Vector3& Velocity() const { return m_Velocity; }
	// Whether the last move ended on something below.
	bool IsGrounded() const { return m_IsGrounded; }

	std::shared_ptr<const MeshGeometry> BuildShape(CollisionShape& outShape, bool inMustBeConvex) const override;

	static void Describe(TypeDescription& outType);

private:
	float m_Height = 2.0f;
	float m_Radius = 0.5f;
	float m_SlopeLimit = 45.0f;
	float m_StepOffset = 0.3f;

	Vector3 m_Velocity;
	float m_FallSpeed = 0.0f; // of SimpleMove
	bool m_IsGrounded = false;
};

} // namespace engine
