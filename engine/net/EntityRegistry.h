#pragma once

#include "engine/net/EntityRef.h"

#include <functional>
#include <vector>

namespace engine
{

class NetEntity;

// The entities that are attached on this peer, by number and in the order of their attaching.
class EntityRegistry
{
public:
	static void Add(NetEntity& inEntity);
	static void Remove(const NetEntity& inEntity);
	static NetEntity* Find(EntityId inId);
	static const std::vector<NetEntity*>& All();
	// The calls may end any of them, or begin new ones, which get their turn as well.
	static void ForEach(const std::function<void(NetEntity&)>& inCall);
	// The next number of that creator that nobody has.
	static EntityId NextId(std::uint32_t inCreator);
	static void Reset();
};

} // namespace engine
