#include "engine/physics/PhysicsWorld.h"

#include "engine/physics/BodyWorld.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderSpace.h"
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/Touches.h"

#include <algorithm>

namespace engine
{

namespace
{

bool IsFound(const ColliderPlace& inPlace, int inLayerMask)
{
	return !inPlace.IsTrigger && (static_cast<std::uint32_t>(inLayerMask) >> inPlace.Layer & 1u) != 0;
}

// Calls for every hit; the visitor gives back how long the ray still is.
template <class Visit>
void CastThrough(const Ray& inRay, float inLength, int inLayerMask, Visit inVisit)
{
	ColliderSpace& space = ColliderSpace::The();
	const Vector3 direction = inRay.Direction.Normalized();
	if (inLayerMask == 0 || direction == Vector3::Zero() || !inRay.Origin.IsFinite() || !(inLength > 0.0f))
	{
		return;
	}
	space.Refresh(static_cast<std::uint32_t>(inLayerMask));
	const float length = std::min(inLength, space.ReachFrom(inRay.Origin));
	space.ForEachOnRay(inRay.Origin, direction, length, [&](ColliderPlace& inPlace, float inLeft) {
		if (IsFound(inPlace, inLayerMask))
		{
			if (const auto hit = CastRay(inPlace.Shape, inRay.Origin, direction, inLeft))
			{
				return inVisit(RayHit{hit->Point, hit->Normal, hit->Distance, &inPlace.Owner});
			}
		}
		return inLeft;
	});
}

} // namespace

std::optional<RayHit> PhysicsWorld::Raycast(const Ray& inRay, float inLength, int inLayerMask)
{
	std::optional<RayHit> nearest;
	CastThrough(inRay, inLength, inLayerMask, [&](const RayHit& inHit) {
		nearest = inHit;
		return inHit.Distance;
	});
	return nearest;
}

std::vector<RayHit> PhysicsWorld::RaycastAll(const Ray& inRay, float inLength, int inLayerMask)
{
	std::vector<RayHit> hits;
	CastThrough(inRay, inLength, inLayerMask, [&](const RayHit& inHit) {
		hits.push_back(inHit);
		return inLength;
	});
	std::stable_sort(hits.begin(), hits.end(),
	                 [](const RayHit& inA, const RayHit& inB) { return inA.Distance < inB.Distance; });
	return hits;
}

std::vector<Collider*> PhysicsWorld::OverlapSphere(const Vector3& inCenter, float inRadius, int inLayerMask)
{
	std::vector<Collider*> found;
	if (inLayerMask == 0 || !inCenter.IsFinite())
	{
		return found;
	}
	ColliderSpace::The().Refresh(static_cast<std::uint32_t>(inLayerMask));
	Volume sphere;
	sphere.SetCapsule(inCenter, Quaternion::Identity(), inRadius, 0.0f);
	ColliderSpace::The().ForEachNear(sphere.Box(), [&](ColliderPlace& inPlace) {
		if (IsFound(inPlace, inLayerMask) && Overlap(sphere, inPlace.Shape))
		{
			found.push_back(&inPlace.Owner);
		}
	});
	return found;
}

std::optional<RayHit> PhysicsWorld::CapsuleCast(const Vector3& inPointA, const Vector3& inPointB, float inRadius,
                                                const Vector3& inDirection, float inLength, int inLayerMask)
{
	const Vector3 direction = inDirection.Normalized();
	if (inLayerMask == 0 || direction == Vector3::Zero() || !inPointA.IsFinite() || !inPointB.IsFinite())
	{
		return std::nullopt;
	}
	ColliderSpace& space = ColliderSpace::The();
	space.Refresh(static_cast<std::uint32_t>(inLayerMask));
	const Core line{inPointA, inPointB};
	const float length = std::min(inLength, space.ReachFrom(inPointA));
	Volume capsule;
	capsule.Line = line;
	capsule.Radius = inRadius;
	Bounds swept = capsule.Box();
	capsule.Line = line + direction * length;
	swept.Encapsulate(capsule.Box());

	std::optional<RayHit> nearest;
	space.ForEachNear(swept, [&](ColliderPlace& inPlace) {
		if (!IsFound(inPlace, inLayerMask))
		{
			return;
		}
		ForEachPiece(inPlace.Shape, swept, [&](const Volume& inPiece) {
			const float left = nearest ? nearest->Distance : length;
			const auto hit = CastCore(inPiece, line, inRadius, direction, left, 0.0f);
			if (hit && NearestTo(inPiece, line).Distance > inRadius)
			{
				nearest = {hit->Point, hit->Normal, hit->Distance, &inPlace.Owner};
			}
		});
	});
	return nearest;
}

void PhysicsWorld::BeginTouches(Collider& inCollider)
{
	if (ColliderPlace* place = inCollider.Place())
	{
		Touches::The().BeginAround(*place);
	}
}

void PhysicsWorld::Step()
{
	ColliderSpace::The().Refresh(PhysicsLayers::OfAllThatMeet());
	BodyWorld::The().Step();
	ColliderSpace::The().Refresh(PhysicsLayers::OfAllThatMeet());
	Touches::The().Step();
}

} // namespace engine
