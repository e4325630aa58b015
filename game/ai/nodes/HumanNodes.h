#pragma once

#include "game/ai/framework/DistanceInfo.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/ai/framework/Nodes.h"
#include "game/ai/memory/HumanResources.h"

#include <vector>

// What the nodes of human brains share. To offer a value to a resource is to write it unless another node holds the
// resource in this tick.

// What the time stamps of HumanResourceList.h hold until something sets them.
inline constexpr double NO_TIME_STAMP = -1.0;

// The human's own memory; throws for a brain that is none.
HumanMemory& RequireHumanMemory(BaseMemory& inMemory);

// Reaches the character's memory and blackboard, as one node of its brain.
class HumanNodeAccess
{
protected:
	HumanNodeAccess(BaseMemory& inMemory, const INode& inNode)
	    : m_HumanMemory(RequireHumanMemory(inMemory)), m_Node(inNode)
	{
	}

	// None until the body has been switched on, and for players.
	HumanResources* Resources() const { return m_HumanMemory.HumanResources.get(); }

	template <template <class> class R, class T, class V>
	void TryWrite(R<T>& ioResource, const V& inValue) const
	{
		ioResource.TryToSetResourceTo(T(inValue), &m_Node);
	}
	// Writes it if this node holds it or can get hold of it, and keeps the lock for this tick.
	template <template <class> class R, class T, class V>
	void LockAndSet(R<T>& ioResource, const V& inValue) const
	{
		if (ioResource.TryToLock(&m_Node))
		{
			ioResource.SetValue(T(inValue), &m_Node);
		}
	}

	// True when this node holds all of them in this tick. It asks for each, whatever another one says, and keeps what
	// it gets.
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

	// The right to choose at whom the body looks, and whether it shoots.
	bool LockLookAndShot();
	// To go somewhere, a body has to stand on both feet. Asks for that; false until it does.
	bool MoveToStand();
	// The right to say where the body goes, and a body that can go.
	bool CanMove();
	// Unless it stands still already. The position must be locked.
	void StopMoving();
};

// For the nodes' own questions about where somebody is. Zero for somebody without a body.
engine::Vector3 RootPositionOf(const BaseMemory& inMemory);
engine::Vector3 ChestPositionOf(const HumanMemory& inMemory);
// The human that the squad gave it as its target, or none for turrets and mines.
HumanMemory* TargetHumanOf(const HumanMemory& inMemory);
// One of the enemies' side, mines and all. The list is the caller's to use again.
bool HasEnemyInRange(const HumanMemory& inMemory, float inRange, std::vector<DistanceInfo>& ioList);
engine::Vector3 FlatDirection(const engine::Vector3& inVector);

// What stops sight and shots in a level, and what of that does not move.
inline constexpr int SIGHT_LAYERS = 1 << 0 | 1 << 23 | 1 << 24 | 1 << 27;
inline constexpr int STATIC_SIGHT_LAYERS = 1 << 0 | 1 << 27;
// Whether nothing is in between; the way may be made a bit longer.
bool HasLineOfSight(const engine::Vector3& inFrom, const engine::Vector3& inTo, int inLayers, float inAddition = 0.0f);
// Whether something of the level is in between that stops shots alone, such as a van's open door.
bool HasBulletOnlyObstacle(const engine::Vector3& inFrom, const engine::Vector3& inTo);
