#include "engine/physics/CapsuleMover.h"

#include "engine/maths/Scalar.h"

#include "engine/physics/ColliderBroadphase.h"
#include "engine/physics/CollisionEvents.h"
#include "engine/physics/PhysicsLayers.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

// Skin width: the capsule keeps this distance from all colliders. It is stopped at half of it and then moved back to
// the full distance, so that walking along a floor or a wall never counts as a collision.
constexpr float SKIN_WIDTH = 0.002f;
constexpr float STOPPING_GAP = SKIN_WIDTH * 0.5f;
constexpr float MIN_MOVE = 1e-5f;

// Contacts with a smaller normal.Y are walls or the rims of ledges: the capsule slides off them.
constexpr float RIM_NORMAL = 0.35f;

constexpr Vector3 DOWN{0.0f, -1.0f, 0.0f};

Vector3 Flat(const Vector3& inVector)
{
	return {inVector.X, 0.0f, inVector.Z};
}

Bounds BoxOf(const Segment& inLine, float inRadius)
{
	CollisionShape capsule;
	capsule.Line = inLine;
	capsule.Radius = inRadius;
	return capsule.Box();
}

} // namespace

CapsuleMover::CapsuleMover(ColliderProxy& ioCapsule, const WalkLimits& inLimits)
    : m_Capsule(ioCapsule), m_Limits(inLimits),
      m_WalkableNormal(std::cos(std::min(inLimits.SlopeLimit, 89.0f) * DEGREES_TO_RADIANS) - 1e-3f),
      m_Line(ioCapsule.Shape.Line), m_Radius(ioCapsule.Shape.Radius)
{
}

Vector3 CapsuleMover::Move(const Vector3& inDisplacement)
{
	Gather(inDisplacement);
	PushOut();
	if (inDisplacement.Y > 0.0f)
	{
		Vector3 way{0.0f, inDisplacement.Y, 0.0f};
		Advance(way);
	}
	const Vector3 start = m_Line.A;
	m_HighestStep = start.Y - m_Radius + m_Limits.StepOffset;
	WalkSideways(Flat(inDisplacement));
	if (inDisplacement.Y <= 0.0f)
	{
		Descend(-inDisplacement.Y, m_Limits.WasGrounded && m_Line.A != start);
	}
	else if (m_Raised > 0.0f)
	{
		Descend(0.0f, false);
		m_IsGrounded = false;
	}
	return m_Line.A - m_Capsule.Shape.Line.A;
}

void CapsuleMover::Gather(const Vector3& inDisplacement)
{
	Bounds around = BoxOf(m_Line, m_Radius);
	around.Encapsulate(BoxOf(m_Line + inDisplacement, m_Radius));
	// A slope may raise the capsule by more than a step, but not by more than the distance it walks.
	const float reach = std::max(m_Limits.StepOffset, Flat(inDisplacement).Length()) + 0.05f;
	around.HalfExtents += {0.05f, reach, 0.05f};

	const std::uint32_t meeting = PhysicsLayers::CollisionMask(m_Capsule.Layer);
	ColliderBroadphase::The().ForEachNear(around, [&](ColliderProxy& ioProxy) {
		if (!ioProxy.IsTrigger && (meeting >> ioProxy.Layer & 1u) != 0 && ioProxy.Character != m_Capsule.Character)
		{
			ForEachPiece(ioProxy.Shape, around, [&](const CollisionShape& inPiece) {
				m_Obstacles->push_back({inPiece, inPiece.Box(), &ioProxy});
			});
		}
	});
}

void CapsuleMover::PushOut()
{
	constexpr int ROUNDS = 4;
	const Segment before = m_Line;
	const float tightest = PushOutOnce();
	float left = tightest;
	for (int round = 1; round < ROUNDS && left < STOPPING_GAP * 0.5f; ++round)
	{
		left = PushOutOnce();
	}
	if (left < tightest)
	{
		// Wedged in: one obstacle would push the capsule ever deeper into another, and finally through the floor.
		m_Line = before;
	}
}

float CapsuleMover::PushOutOnce()
{
	float tightest = SKIN_WIDTH;
	Bounds box = BoxOf(m_Line, m_Radius);
	for (const Obstacle& obstacle : *m_Obstacles)
	{
		if (!obstacle.Box.Intersects(box))
		{
			continue;
		}
		const ShapeHit nearest = FindClosestPoint(obstacle.Shape, m_Line);
		const float gap = nearest.Distance - m_Radius;
		tightest = std::min(tightest, gap);
		if (gap < STOPPING_GAP * 0.5f)
		{
			m_Line = m_Line + nearest.Normal * (SKIN_WIDTH - gap);
			box = BoxOf(m_Line, m_Radius);
		}
	}
	return tightest;
}

std::optional<CapsuleMover::Stop> CapsuleMover::Sweep(const Segment& inLine, float inRadius, const Vector3& inWay) const
{
	const float length = inWay.Length();
	const Vector3 direction = inWay / length;
	Bounds swept = BoxOf(inLine, inRadius + SKIN_WIDTH);
	swept.Encapsulate(BoxOf(inLine + inWay, inRadius + SKIN_WIDTH));
	std::optional<Stop> first;
	float left = length;
	for (const Obstacle& obstacle : *m_Obstacles)
	{
		if (!obstacle.Box.Intersects(swept))
		{
			continue;
		}
		if (const auto hit = SweepCapsule(obstacle.Shape, inLine, inRadius, direction, left, STOPPING_GAP))
		{
			left = hit->Distance;
			const float back = (SKIN_WIDTH - STOPPING_GAP) / -Dot(direction, hit->Normal);
			first = {std::max(hit->Distance - back, 0.0f), hit->Point, hit->Normal, obstacle.Proxy};
		}
	}
	return first;
}

std::optional<CapsuleMover::Stop> CapsuleMover::Advance(Vector3& ioWay)
{
	const std::optional<Stop> stop = Sweep(m_Line, m_Radius, ioWay);
	const Vector3 free = stop ? ioWay.Normalized() * stop->Distance : ioWay;
	m_Line = m_Line + free;
	ioWay -= free;
	if (stop)
	{
		Report(*stop);
	}
	return stop;
}

void CapsuleMover::Report(const Stop& inStop)
{
	if (inStop.Proxy->Body != nullptr)
	{
		CollisionEvents::The().AddContact(m_Capsule, *inStop.Proxy, inStop.Point, inStop.Normal);
	}
}

void CapsuleMover::WalkSideways(Vector3 inWay)
{
	constexpr int MAX_ITERATIONS = 5;
	Vector3 wall;
	for (int turn = 0; turn < MAX_ITERATIONS && inWay.SquaredLength() > MIN_MOVE * MIN_MOVE; ++turn)
	{
		const std::optional<Stop> stop = Advance(inWay);
		if (!stop)
		{
			return;
		}
		const Vector3& normal = stop->Normal;
		inWay = Flat(inWay);
		if (normal.Y >= m_WalkableNormal)
		{
			// Walks up a slope at full horizontal speed.
			inWay.Y = -Dot(inWay, normal) / normal.Y;
			continue;
		}
		if (StepUp(inWay, *stop))
		{
			continue;
		}
		const Vector3 side = Flat(normal).Normalized();
		inWay -= side * std::min(Dot(inWay, side), 0.0f);
		// In a corner, the second wall would redirect the capsule into the first one.
		if (side == Vector3::Zero() || Dot(inWay, wall) < -MIN_MOVE)
		{
			return;
		}
		wall = side;
	}
}

bool CapsuleMover::StepUp(Vector3& ioWay, const Stop& inStop)
{
	// Probes for ground just behind the edge, from the maximum step height down.
	constexpr float FINGER = 0.01f;
	constexpr float BEHIND = 0.03f;
	const float reach = m_HighestStep - (m_Line.A.Y - m_Radius);
	const Vector3 side = Flat(inStop.Normal).Normalized();
	const Vector3 top{inStop.Point.X - side.X * BEHIND, m_HighestStep + FINGER + SKIN_WIDTH,
	                  inStop.Point.Z - side.Z * BEHIND};
	const std::optional<Stop> ground = reach > 0.0f ? Sweep({top, top}, FINGER, DOWN * reach) : std::nullopt;
	if (!ground || ground->Distance <= 0.0f || ground->Normal.Y < m_WalkableNormal)
	{
		return false;
	}
	const float height = reach - ground->Distance + SKIN_WIDTH;
	const Segment before = m_Line;
	Vector3 up{0.0f, height, 0.0f};
	Advance(up);
	const Vector3 raised = m_Line.A;
	Vector3 way = ioWay;
	Advance(way);
	if ((m_Line.A - raised).SquaredLength() < MIN_MOVE * MIN_MOVE)
	{
		m_Line = before;
		return false;
	}
	m_Raised += raised.Y - before.A.Y;
	ioWay = way;
	return true;
}

void CapsuleMover::Descend(float inFall, bool inFollows)
{
	// Ground snapping: a grounded character follows slopes and stairs downwards instead of taking off at every edge.
	const float follow = inFollows ? m_Limits.StepOffset : 0.0f;
	const float fall = inFall + m_Raised;
	const std::optional<Stop> stop = Sweep(m_Line, m_Radius, DOWN * (fall + follow + 2.0f * SKIN_WIDTH));
	const bool isRim = stop && stop->Normal.Y < RIM_NORMAL && m_Raised == 0.0f;
	if (!stop || (isRim && stop->Distance > fall))
	{
		m_Line = m_Line + DOWN * fall;
		return;
	}
	if (isRim)
	{
		SlideDown(DOWN * fall);
		return;
	}
	m_Line = m_Line + DOWN * stop->Distance;
	m_IsGrounded = true;
	Report(*stop);
}

void CapsuleMover::SlideDown(Vector3 inWay)
{
	constexpr int MAX_ITERATIONS = 3;
	for (int turn = 0; turn < MAX_ITERATIONS && inWay.SquaredLength() > MIN_MOVE * MIN_MOVE; ++turn)
	{
		const std::optional<Stop> stop = Advance(inWay);
		if (!stop)
		{
			return;
		}
		if (stop->Normal.Y >= RIM_NORMAL)
		{
			m_IsGrounded = true;
			return;
		}
		inWay = ProjectOnPlane(inWay, stop->Normal);
	}
	// Wedged in: counts as grounded, so that the character can jump out.
	m_IsGrounded = true;
}

} // namespace engine
