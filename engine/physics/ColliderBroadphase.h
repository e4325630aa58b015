#pragma once

#include "engine/physics/CollisionShape.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

class Collider;
class SceneObject;
struct BodyProxy;
struct CollisionObject;
struct CollisionPair;

// What the physics keeps of a collider while it is switched on.
struct ColliderProxy
{
	explicit ColliderProxy(Collider& inOwner);
	~ColliderProxy();

	Collider& Owner;
	CollisionShape Shape;
	std::shared_ptr<const MeshGeometry> Geometry; // of the shape
	Bounds Box;
	int Layer = 0;
	bool IsTrigger = false;

	BodyProxy* Body = nullptr;              // that it is a part of
	const SceneObject* Character = nullptr; // the walking object that it belongs to
	// On rigid bodies and characters. Only touches in which one of these takes part are reported.
	bool IsMover() const { return Body != nullptr || Character != nullptr; }

	btDbvtNode* Leaf = nullptr;
	int Tree = 0;
	bool IsNew = true;             // or to be treated like that by the next refresh
	bool IsChanged = false;        // since the last look for touches
	std::uint32_t StaleLayers = 0; // it waits for the next refresh of one of them
	std::vector<CollisionPair*> Touches;
	std::uint64_t LookedAround = 0; // for triggers, in that step

	// Among the bodies: as one's solid part, at this place from its object, or on its own.
	bool IsSolidPart = false;
	Vector3 PartCenter;
	Quaternion PartRotation;
	std::unique_ptr<CollisionObject> Solid;
};

// Where all switched-on colliders are. What moves is only noted; the next question that concerns it brings it up to
// date.
class ColliderBroadphase
{
public:
	static ColliderBroadphase& The();

	// Also makes a new one known.
	void MarkDirty(ColliderProxy& ioProxy);
	void MarkNew(ColliderProxy& ioProxy);
	// After a change of the collision matrix.
	void MarkAllNew();
	void Remove(ColliderProxy& ioProxy);
	// Before one looks for those of these layers. All others may stand where they were: most of what moves are hit
	// colliders, and only a shot asks for them.
	void Refresh(std::uint32_t inLayers);

	// Those whose box meets the given one.
	template <class Visit>
	void ForEachNear(const Bounds& inBox, Visit inVisit) const;
	// Those whose box a ray meets; the visitor gives back how long the ray still is.
	template <class Visit>
	void ForEachOnRay(const Vector3& inOrigin, const Vector3& inDirection, float inLength, Visit inVisit) const;

	// The changed ones since the last call.
	void TakeChanged(std::vector<ColliderProxy*>& outPlaces);

	// The farthest that anything can be from there.
	float ReachFrom(const Vector3& inOrigin) const;

private:
	static btDbvtVolume ToVolume(const Bounds& inBox)
	{
		return btDbvtVolume::FromCE({inBox.Center.X, inBox.Center.Y, inBox.Center.Z},
		                            {inBox.HalfExtents.X, inBox.HalfExtents.Y, inBox.HalfExtents.Z});
	}

	static constexpr int RESTING = 0;
	static constexpr int MOVING = 1;

	void Refresh(ColliderProxy& ioProxy);
	void PutIntoTree(ColliderProxy& ioProxy, bool inHasMoved);
	void TakeFromTree(ColliderProxy& ioProxy);

	std::array<btDbvt, 2> m_Trees; // things that move would spoil the order of all the others
	std::vector<ColliderProxy*> m_Stale;
	std::uint32_t m_StaleLayers = 0;
	std::vector<ColliderProxy*> m_Changed;
	int m_InsertedSinceSorting = 0;
};

namespace details
{
template <class Visit>
void VisitNear(const btDbvtNode& inNode, const btDbvtVolume& inVolume, const Bounds& inBox, Visit& ioVisit)
{
	if (!Intersect(inNode.volume, inVolume))
	{
		return;
	}
	if (inNode.isinternal())
	{
		VisitNear(*inNode.childs[0], inVolume, inBox, ioVisit);
		VisitNear(*inNode.childs[1], inVolume, inBox, ioVisit);
	}
	else if (auto& place = *static_cast<ColliderProxy*>(inNode.data); place.Box.Intersects(inBox))
	{
		ioVisit(place);
	}
}

struct TreeRay
{
	btVector3 Origin;
	btVector3 Inverse; // of the direction, axis by axis
	float Length;

	// The way to the volume; negative when the ray misses it.
	float DistanceTo(const btDbvtVolume& inVolume) const
	{
		const btVector3 low = (inVolume.Mins() - Origin) * Inverse;
		const btVector3 high = (inVolume.Maxs() - Origin) * Inverse;
		float enter = 0.0f;
		float leave = Length;
		for (int axis = 0; axis < 3; ++axis)
		{
			enter = std::max(enter, std::min(low[axis], high[axis]));
			leave = std::min(leave, std::max(low[axis], high[axis]));
		}
		return enter <= leave ? enter : -1.0f;
	}
};

template <class Visit>
void VisitOnRay(const btDbvtNode& inNode, TreeRay& ioRay, Visit& ioVisit)
{
	if (inNode.isleaf())
	{
		ioRay.Length = ioVisit(*static_cast<ColliderProxy*>(inNode.data), ioRay.Length);
		return;
	}
	// The nearer half first: a hit there may spare the other.
	const btDbvtNode* near = inNode.childs[0];
	const btDbvtNode* far = inNode.childs[1];
	float nearDistance = ioRay.DistanceTo(near->volume);
	float farDistance = ioRay.DistanceTo(far->volume);
	if (farDistance < nearDistance)
	{
		std::swap(near, far);
		std::swap(nearDistance, farDistance);
	}
	if (nearDistance >= 0.0f)
	{
		VisitOnRay(*near, ioRay, ioVisit);
	}
	if (farDistance >= 0.0f && farDistance <= ioRay.Length)
	{
		VisitOnRay(*far, ioRay, ioVisit);
	}
}
} // namespace details

template <class Visit>
void ColliderBroadphase::ForEachNear(const Bounds& inBox, Visit inVisit) const
{
	const btDbvtVolume volume = ToVolume(inBox);
	for (const btDbvt& tree : m_Trees)
	{
		if (tree.m_root != nullptr)
		{
			details::VisitNear(*tree.m_root, volume, inBox, inVisit);
		}
	}
}

template <class Visit>
void ColliderBroadphase::ForEachOnRay(const Vector3& inOrigin, const Vector3& inDirection, float inLength,
                                      Visit inVisit) const
{
	// A direction of zero along an axis would give numbers that are none.
	const auto invert = [](float inValue) { return 1.0f / (std::abs(inValue) > 1e-9f ? inValue : 1e-9f); };
	details::TreeRay ray{{inOrigin.X, inOrigin.Y, inOrigin.Z},
	                     {invert(inDirection.X), invert(inDirection.Y), invert(inDirection.Z)},
	                     inLength};
	for (const btDbvt& tree : m_Trees)
	{
		if (tree.m_root != nullptr && ray.DistanceTo(tree.m_root->volume) >= 0.0f)
		{
			details::VisitOnRay(*tree.m_root, ray, inVisit);
		}
	}
}

} // namespace engine
