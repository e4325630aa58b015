#pragma once

#include "engine/physics/Collider.h"

namespace engine
{

// An upright capsule that game code walks through the world: it slides along walls, climbs steps and slopes, and
// stands on what is below. For triggers, rays and rigid bodies it is a solid collider like any other; a body that it
// walks into holds it up and hears of a contact. Setting the object's position moves it there at once.
class CharacterController final : public Collider
{
public:
	// The round caps included; never less than twice the radius.
	float Height() const { return m_Height; }
	void SetHeight(float inHeight);
	float Radius() const { return m_Radius; }
	void SetRadius(float inRadius);
	// Degrees; steeper ground stops it.
	float SlopeLimit() const { return m_SlopeLimit; }
	float StepOffset() const { return m_StepOffset; }

	// Moves the object as far as the world lets it and returns whether it touched something below. Any number of moves
	// a frame is fine. While switched off it stays where it is.
	bool Move(const Vector3& inDisplacement);
	// Once a frame: walks at a horizontal speed and falls by itself.
	bool SimpleMove(const Vector3& inVelocity);

	// Of the last move, as far as it really came; zero after a move by nothing.
	const Vector3& Velocity() const { return m_Velocity; }
	// Whether the last move touched something below.
	bool IsGrounded() const { return m_IsGrounded; }

	std::shared_ptr<const MeshGeometry> BuildShape(CollisionShape& outShape, bool inMustBeConvex) const override;

	static void Describe(TypeDescription& outType);

private:
	float m_Height = 2.0f;
	float m_Radius = 0.5f;
	float m_SlopeLimit = 45.0f;
	float m_StepOffset = 0.3f;

	Vector3 m_Velocity;
	float m_FallSpeed = 0.0f; // of simple moves
	bool m_IsGrounded = false;
};

} // namespace engine
