#pragma once

#include "engine/core/ScratchVector.h"
#include "engine/physics/CollisionShape.h"

#include <optional>
#include <vector>

namespace engine
{

struct ColliderProxy;

struct WalkLimits
{
	float SlopeLimit; // degrees
	float StepOffset;
	bool WasGrounded;
};

// Collide and slide: one move of a character's capsule among solid colliders, by capsule sweeps. First up, then
// sideways along walls and onto steps, then down to the ground.
class CapsuleMover
{
public:
	CapsuleMover(ColliderProxy& ioCapsule, const WalkLimits& inLimits);

	// Returns the actual displacement.
	Vector3 Move(const Vector3& inDisplacement);
	// Whether the capsule stood on something at the end of the move.
	bool IsGrounded() const { return m_IsGrounded; }

private:
	struct Obstacle
	{
		CollisionShape Shape;
		Bounds Box;
		ColliderProxy* Proxy;
	};
	struct Stop
	{
		float Distance; // until the capsule has to stop
		Vector3 Point;
		Vector3 Normal;
		ColliderProxy* Proxy;
	};

	void Gather(const Vector3& inDisplacement);
	void PushOut();
	// One pass of depenetration. Returns the smallest gap that it found, negative for a penetration.
	float PushOutOnce();
	std::optional<Stop> Sweep(const Segment& inLine, float inRadius, const Vector3& inWay) const;
	// Moves along ioWay until something blocks it, and subtracts the distance covered from ioWay.
	std::optional<Stop> Advance(Vector3& ioWay);
	// Raises a contact event if the character walked into a rigid body.
	void Report(const Stop& inStop);

	void WalkSideways(Vector3 inWay);
	bool StepUp(Vector3& ioWay, const Stop& inStop);
	void Descend(float inFall, bool inFollows);
	void SlideDown(Vector3 inWay);

	ColliderProxy& m_Capsule;
	WalkLimits m_Limits;
	float m_WalkableNormal; // minimum normal.Y of walkable ground
	Segment m_Line;
	float m_Radius;
	ScratchVector<Obstacle> m_Obstacles;
	float m_Raised = 0.0f; // height gained by steps
	float m_HighestStep = 0.0f;
	bool m_IsGrounded = false;
};

} // namespace engine
