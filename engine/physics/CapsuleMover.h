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

// One move of a character's capsule among the solid colliders around: up, then sideways along walls and onto steps,
// then down to the ground.
class CapsuleMover
{
public:
	CapsuleMover(ColliderProxy& ioCapsule, const WalkLimits& inLimits);

	// Gives back how far it came.
	Vector3 Move(const Vector3& inDisplacement);
	// Whether it touched something below at the end.
	bool IsGrounded() const { return m_IsGrounded; }

private:
	struct Obstacle
	{
		CollisionShape Shape;
		Bounds Box;
		ColliderProxy* Place;
	};
	struct Stop
	{
		float Distance; // that is free
		Vector3 Point;
		Vector3 Normal;
		ColliderProxy* Place;
	};

	void Gather(const Vector3& inDisplacement);
	void PushOut();
	// Gives back the smallest gap that it found.
	float PushOutOnce();
	std::optional<Stop> Sweep(const Segment& inLine, float inRadius, const Vector3& inWay) const;
	// Goes as far as the way is free, and takes that off it.
	std::optional<Stop> Advance(Vector3& ioWay);
	// Rigid bodies hear that a character walked into them.
	void Report(const Stop& inStop);

	void WalkSideways(Vector3 inWay);
	bool StepUp(Vector3& ioWay, const Stop& inStop);
	void Descend(float inFall, bool inFollows);
	void SlideDown(Vector3 inWay);

	ColliderProxy& m_Capsule;
	WalkLimits m_Limits;
	float m_WalkableNormal; // the least height of a normal that feet find hold on
	Segment m_Line;
	float m_Radius;
	ScratchVector<Obstacle> m_Obstacles;
	float m_Raised = 0.0f; // by steps
	float m_HighestStep = 0.0f;
	bool m_IsGrounded = false;
};

} // namespace engine
