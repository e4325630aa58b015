#include "engine/physics/ColliderBroadphase.h"

#include "engine/core/ComponentType.h"
#include "engine/physics/BodyWorld.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"

#include <limits>

namespace engine
{

namespace
{

// Margin around moving colliders in the tree, so that small moves need no update there.
constexpr float MOVING_MARGIN = 0.1f;

template <class Class>
Component* FindExact(const SceneObject& inObject)
{
	static const ComponentType& type = ComponentType::Of<Class>();
	for (Component* component : inObject.Components())
	{
		if (&component->Type() == &type)
		{
			return component;
		}
	}
	return nullptr;
}

bool IsSame(const Vector3& inA, const Vector3& inB)
{
	return inA.X == inB.X && inA.Y == inB.Y && inA.Z == inB.Z;
}

} // namespace

ColliderProxy::ColliderProxy(Collider& inOwner) : Owner(inOwner)
{
}

ColliderProxy::~ColliderProxy() = default;

ColliderBroadphase& ColliderBroadphase::The()
{
	static ColliderBroadphase broadphase;
	return broadphase;
}

void ColliderBroadphase::MarkDirty(ColliderProxy& ioProxy)
{
	if (ioProxy.DirtyLayers == 0)
	{
		m_DirtyProxies.push_back(&ioProxy);
	}
	// The layer under which it was found so far, and its current one.
	ioProxy.DirtyLayers |= 1u << ioProxy.Layer | 1u << ioProxy.Owner.Holder().Layer();
	m_DirtyLayers |= ioProxy.DirtyLayers;
}

void ColliderBroadphase::MarkNew(ColliderProxy& ioProxy)
{
	ioProxy.IsNew = true;
	MarkDirty(ioProxy);
}

void ColliderBroadphase::MarkAllNew()
{
	for (btDbvt& tree : m_Trees)
	{
		btAlignedObjectArray<const btDbvtNode*> leaves;
		if (tree.m_root != nullptr)
		{
			btDbvt::extractLeaves(tree.m_root, leaves);
		}
		for (int i = 0; i < leaves.size(); ++i)
		{
			MarkNew(*static_cast<ColliderProxy*>(leaves[i]->data));
		}
	}
}

void ColliderBroadphase::Remove(ColliderProxy& ioProxy)
{
	if (ioProxy.DirtyLayers != 0)
	{
		std::erase(m_DirtyProxies, &ioProxy);
	}
	if (ioProxy.IsChanged)
	{
		std::erase(m_Changed, &ioProxy);
	}
	TakeFromTree(ioProxy);
}

void ColliderBroadphase::TakeChanged(std::vector<ColliderProxy*>& outPlaces)
{
	for (ColliderProxy* proxy : m_Changed)
	{
		proxy->IsChanged = false;
	}
	outPlaces.swap(m_Changed);
	m_Changed.clear();
}

float ColliderBroadphase::ReachFrom(const Vector3& inOrigin) const
{
	float reach = 0.0f;
	for (const btDbvt& tree : m_Trees)
	{
		if (tree.m_root != nullptr)
		{
			const btVector3 center = tree.m_root->volume.Center();
			reach = std::max(reach, Distance(inOrigin, {center.x(), center.y(), center.z()}) +
			                            tree.m_root->volume.Extents().length());
		}
	}
	return reach;
}

void ColliderBroadphase::Refresh(std::uint32_t inLayers)
{
	if ((m_DirtyLayers & inLayers) == 0)
	{
		return;
	}
	std::erase_if(m_DirtyProxies, [&](ColliderProxy* inProxy) {
		if ((inProxy->DirtyLayers & inLayers) == 0)
		{
			return false;
		}
		inProxy->DirtyLayers = 0;
		Refresh(*inProxy);
		return true;
	});
	m_DirtyLayers &= ~inLayers;
	// A level's colliders are inserted in the order of its file, which makes an inefficient tree.
	constexpr int WORTH_SORTING = 64;
	if (m_InsertedSinceSorting > std::max(WORTH_SORTING, m_Trees[RESTING].m_leaves / 4))
	{
		m_Trees[RESTING].optimizeTopDown();
		m_InsertedSinceSorting = 0;
	}
}

void ColliderBroadphase::Refresh(ColliderProxy& ioProxy)
{
	const SceneObject& object = ioProxy.Owner.Holder();
	BodyProxy* body = nullptr;
	const SceneObject* character = nullptr;
	for (const SceneObject* above = &object; above != nullptr; above = above->Parent())
	{
		if (Component* found = body == nullptr ? FindExact<RigidBody>(*above) : nullptr)
		{
			body = static_cast<RigidBody*>(found)->Proxy();
		}
		if (character == nullptr && FindExact<CharacterController>(*above) != nullptr)
		{
			character = above;
		}
	}

	CollisionShape shape;
	std::shared_ptr<const MeshGeometry> geometry =
	    ioProxy.Owner.BuildShape(shape, body != nullptr && !body->Owner.IsKinematic());
	const CollisionShape& old = ioProxy.Shape;
	const bool isReshaped = ioProxy.IsNew || shape.Form != old.Form || !IsSame(shape.Extent, old.Extent) ||
	                        shape.Radius != old.Radius || geometry != ioProxy.Geometry || body != ioProxy.Body ||
	                        character != ioProxy.Character || object.Layer() != ioProxy.Layer ||
	                        ioProxy.Owner.IsTrigger() != ioProxy.IsTrigger;
	const bool hasMoved = !IsSame(shape.Center, old.Center) || !(shape.Rotation == old.Rotation);
	if (!isReshaped && !hasMoved)
	{
		return; // an animation wrote the same pose again
	}
	if (!ioProxy.IsChanged)
	{
		ioProxy.IsChanged = true;
		m_Changed.push_back(&ioProxy);
	}
	// A NaN in a bounding box would spread through the tree and make all ray casts miss.
	if (shape.IsEmpty() || !shape.Box().Min().IsFinite() || !shape.Box().Max().IsFinite())
	{
		TakeFromTree(ioProxy);
		BodyWorld::The().Remove(ioProxy);
		ioProxy.IsNew = true;
		return;
	}
	const bool isFirst = ioProxy.Leaf == nullptr;
	ioProxy.IsNew = false;
	ioProxy.Layer = object.Layer();
	ioProxy.IsTrigger = ioProxy.Owner.IsTrigger();
	ioProxy.Character = character;
	ioProxy.Shape = shape;
	ioProxy.Geometry = std::move(geometry);
	ioProxy.Box = shape.Box();
	PutIntoTree(ioProxy, !isFirst && hasMoved);
	BodyWorld::The().Update(ioProxy, body, isReshaped);
}

void ColliderBroadphase::TakeFromTree(ColliderProxy& ioProxy)
{
	if (ioProxy.Leaf != nullptr)
	{
		m_Trees[ioProxy.Tree].remove(ioProxy.Leaf);
		ioProxy.Leaf = nullptr;
	}
}

void ColliderBroadphase::PutIntoTree(ColliderProxy& ioProxy, bool inHasMoved)
{
	const int tree = ioProxy.IsMover() || inHasMoved ? MOVING : RESTING;
	if (ioProxy.Leaf != nullptr && ioProxy.Tree == tree)
	{
		btDbvtVolume volume = ToVolume(ioProxy.Box);
		m_Trees[tree].update(ioProxy.Leaf, volume, MOVING_MARGIN);
		return;
	}
	TakeFromTree(ioProxy);
	ioProxy.Tree = tree;
	ioProxy.Leaf = m_Trees[tree].insert(ToVolume(ioProxy.Box), &ioProxy);
	m_InsertedSinceSorting += tree == RESTING ? 1 : 0;
}

} // namespace engine
