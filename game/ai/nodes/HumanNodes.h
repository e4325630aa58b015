#pragma once

#include "game/ai/framework/DistanceInfo.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/ai/framework/Nodes.h"
#include "game/ai/memory/HumanResources.h"
#include "game/core/scene/Physics.h"

#include <vector>

// Shared by all nodes of human brains. `TryWrite` writes a blackboard value unless another node has locked it in this
// tick.

// Value of the time stamps in HumanResourceList.h that aren't set.
inline constexpr double NO_TIME_STAMP = -1.0;

// Throws if the memory isn't that of a human.
HumanMemory& RequireHumanMemory(BaseMemory& inMemory);

// Gives a node access to the character's memory and blackboard.
class HumanNodeAccess
{
protected:
	HumanNodeAccess(BaseMemory& inMemory, const INode& inNode)
	    : m_HumanMemory(RequireHumanMemory(inMemory)), m_Node(inNode)
	{
	}

	// Null until the body was first enabled, and for players.
	HumanResources* Resources() const { return m_HumanMemory.HumanResources.get(); }

	template <template <class> class R, class T, class V>
	void TryWrite(R<T>& ioResource, const V& inValue) const
	{
		ioResource.TryToSetResourceTo(T(inValue), &m_Node);
	}
	// Writes the value if this node can lock the resource, and keeps the lock for this tick.
	template <template <class> class R, class T, class V>
	void LockAndSet(R<T>& ioResource, const V& inValue) const
	{
		if (ioResource.TryToLock(&m_Node))
		{
			ioResource.SetValue(T(inValue), &m_Node);
		}
	}

	// Returns true if this node has all the locks for this tick. It tries each of them, and keeps those that it gets
	// even if another fails.
	template <class... R>
	bool LockAll(R&... ioResources) const
	{
		bool hasAll = true;
		((hasAll = ioResources.TryToLock(&m_Node) && hasAll), ...);
		return hasAll;
	}

	HumanMemory& m_HumanMemory;

private:
	const INode& m_Node;
};

class HumanDesire : public DesireBase, protected HumanNodeAccess
{
protected:
	explicit HumanDesire(BaseMemory& inMemory) : HumanNodeAccess(inMemory, *this) {}
};

class HumanBehavior : public BehaviorNode, protected HumanNodeAccess
{
protected:
	explicit HumanBehavior(BaseMemory& inMemory) : HumanNodeAccess(inMemory, *this) {}

	// Locks the look target and the trigger.
	bool LockLookAndShot();
	// A body must stand to walk. Ends crouching and leaning, and returns false until that is done.
	bool MoveToStand();
	// Locks the move position. Returns false until the body can walk.
	bool CanMove();
	// Throws if this node hasn't locked the move position.
	void StopMoving();
	// Stops looking at an enemy who is more than some 2 m away or behind an obstacle.
	void StopLookingAtHiddenEnemy();
};

// Positions for the nodes' distance checks. Zero for a character without a body.
engine::Vector3 RootPositionOf(const BaseMemory& inMemory);
engine::Vector3 ChestPositionOf(const HumanMemory& inMemory);
// Returns the memory of the target assigned by the squad, or nullptr. Sentry guns and mines count, too.
HumanMemory* TargetHumanOf(const HumanMemory& inMemory);
// Whether an enemy is in range, including mines. ioList receives all of them; callers keep it to reuse its memory.
bool HasEnemyInRange(const HumanMemory& inMemory, float inRange, std::vector<DistanceInfo>& ioList);
engine::Vector3 FlatDirection(const engine::Vector3& inVector);

// Layers of a level that block sight and shots, and those of them that are static.
inline constexpr int SIGHT_LAYERS = Physics::Obstacles;
inline constexpr int STATIC_SIGHT_LAYERS = Physics::StaticObjects;
// Line of sight: whether nothing but glass is between the points. inAddition makes the ray longer.
bool HasLineOfSight(const engine::Vector3& inFrom, const engine::Vector3& inTo, int inLayers, float inAddition = 0.0f);
// Line of fire: whether something in the level blocks only bullets, not sight, such as the open door of a van.
bool HasBulletOnlyObstacle(const engine::Vector3& inFrom, const engine::Vector3& inTo);
