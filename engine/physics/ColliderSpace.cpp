#include "engine/physics/ColliderSpace.h"

#include "engine/core/ComponentType.h"
#include "engine/physics/BodyWorld.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"

#include <limits>

namespace engine
{

namespace
{

// A moving collider's box in the tree is this much wider, so that a small move changes nothing there.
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

ColliderPlace::ColliderPlace(Collider& inOwner) : Owner(inOwner)
{
}

ColliderPlace::~ColliderPlace() = default;

ColliderSpace& ColliderSpace::The()
{
	static ColliderSpace space;
	return space;
}

void ColliderSpace::MarkStale(ColliderPlace& ioPlace)
{
	if (ioPlace.StaleLayers == 0)
	{
		m_Stale.push_back(&ioPlace);
	}
	// The one that it was found in until now, and the one that it belongs to.
	ioPlace.StaleLayers |= 1u << ioPlace.Layer | 1u << ioPlace.Owner.Holder().Layer();
	m_StaleLayers |= ioPlace.StaleLayers;
}

void ColliderSpace::MarkNew(ColliderPlace& ioPlace)
{
	ioPlace.IsNew = true;
	MarkStale(ioPlace);
}

void ColliderSpace::MarkAllNew()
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
			MarkNew(*static_cast<ColliderPlace*>(leaves[i]->data));
		}
	}
}

void ColliderSpace::Remove(ColliderPlace& ioPlace)
{
	if (ioPlace.StaleLayers != 0)
	{
		std::erase(m_Stale, &ioPlace);
	}
	if (ioPlace.IsChanged)
	{
		std::erase(m_Changed, &ioPlace);
	}
	TakeFromTree(ioPlace);
}

void ColliderSpace::TakeChanged(std::vector<ColliderPlace*>& outPlaces)
{
	for (ColliderPlace* place : m_Changed)
	{
		place->IsChanged = false;
	}
	outPlaces.swap(m_Changed);
	m_Changed.clear();
}

float ColliderSpace::ReachFrom(const Vector3& inOrigin) const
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

void ColliderSpace::Refresh(std::uint32_t inLayers)
{
	if ((m_StaleLayers & inLayers) == 0)
	{
		return;
	}
	std::erase_if(m_Stale, [&](ColliderPlace* inPlace) {
		if ((inPlace->StaleLayers & inLayers) == 0)
		{
			return false;
		}
		inPlace->StaleLayers = 0;
		Refresh(*inPlace);
		return true;
	});
	m_StaleLayers &= ~inLayers;
	// A level's colliders come in the order of its file, which makes a poor tree.
	constexpr int WORTH_SORTING = 64;
	if (m_InsertedSinceSorting > std::max(WORTH_SORTING, m_Trees[RESTING].m_leaves / 4))
	{
		m_Trees[RESTING].optimizeTopDown();
		m_InsertedSinceSorting = 0;
	}
}

void ColliderSpace::Refresh(ColliderPlace& ioPlace)
{
	const SceneObject& object = ioPlace.Owner.Holder();
	BodyPlace* body = nullptr;
	const SceneObject* character = nullptr;
	for (const SceneObject* above = &object; above != nullptr; above = above->Parent())
	{
		if (Component* found = body == nullptr ? FindExact<RigidBody>(*above) : nullptr)
		{
			body = static_cast<RigidBody*>(found)->Place();
		}
		if (character == nullptr && FindExact<CharacterController>(*above) != nullptr)
		{
			character = above;
		}
	}

	Volume shape;
	std::shared_ptr<const MeshGeometry> geometry =
	    ioPlace.Owner.BuildShape(shape, body != nullptr && !body->Owner.IsKinematic());
	const Volume& old = ioPlace.Shape;
	const bool isReshaped = ioPlace.IsNew || shape.Form != old.Form || !IsSame(shape.Extent, old.Extent) ||
	                        shape.Radius != old.Radius || geometry != ioPlace.Geometry || body != ioPlace.Body ||
	                        character != ioPlace.Character || object.Layer() != ioPlace.Layer ||
	                        ioPlace.Owner.IsTrigger() != ioPlace.IsTrigger;
	const bool hasMoved = !IsSame(shape.Center, old.Center) || !(shape.Rotation == old.Rotation);
	if (!isReshaped && !hasMoved)
	{
		return; // an animation that writes the same pose again
	}
	if (!ioPlace.IsChanged)
	{
		ioPlace.IsChanged = true;
		m_Changed.push_back(&ioPlace);
	}
	// A place that is none would spread through the tree and hide everything from every ray.
	if (shape.IsEmpty() || !shape.Box().Min().IsFinite() || !shape.Box().Max().IsFinite())
	{
		TakeFromTree(ioPlace);
		BodyWorld::The().Remove(ioPlace);
		ioPlace.IsNew = true;
		return;
	}
	const bool isFirst = ioPlace.Leaf == nullptr;
	ioPlace.IsNew = false;
	ioPlace.Layer = object.Layer();
	ioPlace.IsTrigger = ioPlace.Owner.IsTrigger();
	ioPlace.Character = character;
	ioPlace.Shape = shape;
	ioPlace.Geometry = std::move(geometry);
	ioPlace.Box = shape.Box();
	PutIntoTree(ioPlace, !isFirst && hasMoved);
	BodyWorld::The().Update(ioPlace, body, isReshaped);
}

void ColliderSpace::TakeFromTree(ColliderPlace& ioPlace)
{
	if (ioPlace.Leaf != nullptr)
	{
		m_Trees[ioPlace.Tree].remove(ioPlace.Leaf);
		ioPlace.Leaf = nullptr;
	}
}

void ColliderSpace::PutIntoTree(ColliderPlace& ioPlace, bool inHasMoved)
{
	const int tree = ioPlace.IsMover() || inHasMoved ? MOVING : RESTING;
	if (ioPlace.Leaf != nullptr && ioPlace.Tree == tree)
	{
		btDbvtVolume volume = ToVolume(ioPlace.Box);
		m_Trees[tree].update(ioPlace.Leaf, volume, MOVING_MARGIN);
		return;
	}
	TakeFromTree(ioPlace);
	ioPlace.Tree = tree;
	ioPlace.Leaf = m_Trees[tree].insert(ToVolume(ioPlace.Box), &ioPlace);
	m_InsertedSinceSorting += tree == RESTING ? 1 : 0;
}

} // namespace engine
