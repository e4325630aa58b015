#include "engine/physics/PhysicsWorld.h"

#include "engine/physics/BodyWorld.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderBroadphase.h"
#include "engine/physics/CollisionEvents.h"
#include "engine/physics/PhysicsLayers.h"

#include <algorithm>

namespace engine
{

namespace
{

bool IsFound(const ColliderProxy& inProxy, int inLayerMask)
{
	return !inProxy.IsTrigger && (static_cast<std::uint32_t>(inLayerMask) >> inProxy.Layer & 1u) != 0;
}

// Visits every hit. The visitor returns the remaining length of the ray.
template <class Visit>
void CastThrough(const Ray& inRay, float inLength, int inLayerMask, Visit inVisit)
{
	ColliderBroadphase& broadphase = ColliderBroadphase::The();
	const Vector3 direction = inRay.Direction.Normalized();
	if (inLayerMask == 0 || direction == Vector3::Zero() || !inRay.Origin.IsFinite() || !(inLength > 0.0f))
	{
		return;
	}
	broadphase.Refresh(static_cast<std::uint32_t>(inLayerMask));
	const float length = std::min(inLength, broadphase.ReachFrom(inRay.Origin));
	broadphase.ForEachOnRay(inRay.Origin, direction, length, [&](ColliderProxy& inProxy, float inLeft) {
		if (IsFound(inProxy, inLayerMask))
		{
			if (const auto hit = CastRay(inProxy.Shape, inRay.Origin, direction, inLeft))
			{
				return inVisit(RayHit{hit->Point, hit->Normal, hit->Distance, &inProxy.Owner});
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
	ColliderBroadphase::The().Refresh(static_cast<std::uint32_t>(inLayerMask));
	CollisionShape sphere;
	sphere.SetCapsule(inCenter, Quaternion::Identity(), inRadius, 0.0f);
	ColliderBroadphase::The().ForEachNear(sphere.Box(), [&](ColliderProxy& inProxy) {
		if (IsFound(inProxy, inLayerMask) && Overlap(sphere, inProxy.Shape))
		{
			found.push_back(&inProxy.Owner);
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
	ColliderBroadphase& broadphase = ColliderBroadphase::The();
	broadphase.Refresh(static_cast<std::uint32_t>(inLayerMask));
	const Segment line{inPointA, inPointB};
	const float length = std::min(inLength, broadphase.ReachFrom(inPointA));
	CollisionShape capsule;
	capsule.Line = line;
	capsule.Radius = inRadius;
	Bounds swept = capsule.Box();
	capsule.Line = line + direction * length;
	swept.Encapsulate(capsule.Box());

	std::optional<RayHit> nearest;
	broadphase.ForEachNear(swept, [&](ColliderProxy& inProxy) {
		if (!IsFound(inProxy, inLayerMask))
		{
			return;
		}
		ForEachPiece(inProxy.Shape, swept, [&](const CollisionShape& inPiece) {
			const float left = nearest ? nearest->Distance : length;
			const auto hit = SweepCapsule(inPiece, line, inRadius, direction, left, 0.0f);
			if (hit && FindClosestPoint(inPiece, line).Distance > inRadius)
			{
				nearest = {hit->Point, hit->Normal, hit->Distance, &inProxy.Owner};
			}
		});
	});
	return nearest;
}

void PhysicsWorld::BeginTouches(Collider& inCollider)
{
	if (ColliderProxy* proxy = inCollider.Proxy())
	{
		CollisionEvents::The().BeginAround(*proxy);
	}
}

void PhysicsWorld::Step()
{
	ColliderBroadphase::The().Refresh(PhysicsLayers::CollidingLayers());
	BodyWorld::The().Step();
	ColliderBroadphase::The().Refresh(PhysicsLayers::CollidingLayers());
	CollisionEvents::The().Step();
}

} // namespace engine
