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

// Physics state of an enabled collider.
struct ColliderProxy
{
	explicit ColliderProxy(Collider& inOwner);
	~ColliderProxy();

	Collider& Owner;
	CollisionShape Shape;
	std::shared_ptr<const MeshGeometry> Geometry; // used by the shape
	Bounds Box;
	int Layer = 0;
	bool IsTrigger = false;

	BodyProxy* Body = nullptr;              // that it is a part of, or nullptr
	const SceneObject* Character = nullptr; // object with its CharacterController, or nullptr
	// Whether it belongs to a rigid body or a character. Trigger events need at least one such collider.
	bool IsMover() const { return Body != nullptr || Character != nullptr; }

	btDbvtNode* Leaf = nullptr;
	int Tree = 0;
	bool IsNew = true;             // forces a full update at the next refresh
	bool IsChanged = false;        // since the last search for overlaps
	std::uint32_t DirtyLayers = 0; // dirty until a refresh of these layers
	std::vector<CollisionPair*> Touches;
	std::uint64_t LastSearchStep = 0; // step of the last overlap search, for triggers

	// In BodyWorld: a solid part of a body, at this pose relative to its object, or an object of its own.
	bool IsSolidPart = false;
	Vector3 PartCenter;
	Quaternion PartRotation;
	std::unique_ptr<CollisionObject> Solid;
};

// Broad phase of collision detection: bounding volume trees (BVH) of all enabled colliders. Moved colliders are updated
// lazily, by the next query for their layer.
class ColliderBroadphase
{
public:
	static ColliderBroadphase& The();

	// Also adds new colliders.
	void MarkDirty(ColliderProxy& ioProxy);
	void MarkNew(ColliderProxy& ioProxy);
	// Call it after a change of the collision matrix.
	void MarkAllNew();
	void Remove(ColliderProxy& ioProxy);
	// Updates the moved colliders of these layers. Call it before a query. Most of what moves are hitboxes, which only
	// shots need.
	void Refresh(std::uint32_t inLayers);

	// Visits colliders whose bounding box intersects the given one.
	template <class Visit>
	void ForEachNear(const Bounds& inBox, Visit inVisit) const;
	// Visits colliders whose bounding box the ray hits. The visitor returns the remaining length of the ray.
	template <class Visit>
	void ForEachOnRay(const Vector3& inOrigin, const Vector3& inDirection, float inLength, Visit inVisit) const;

	// Returns the colliders that have changed since the last call.
	void TakeChanged(std::vector<ColliderProxy*>& outPlaces);

	// Upper limit of the distance from a point to any collider.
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

	std::array<btDbvt, 2> m_Trees; // static and moving, which would degrade the first
	std::vector<ColliderProxy*> m_DirtyProxies;
	std::uint32_t m_DirtyLayers = 0;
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
	btVector3 Inverse; // 1 / direction for each axis
	float Length;

	// Distance along the ray to the volume, or -1 if the ray misses it.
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
	// Nearer child first: a hit there may make the other one unnecessary.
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
	// Avoids NaN for rays parallel to an axis.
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
