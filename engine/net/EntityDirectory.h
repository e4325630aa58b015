#pragma once

#include "engine/net/EntityRef.h"

#include <vector>

namespace engine
{

class NetEntity;

// The entities that are attached on this peer, by number and in the order of their attaching.
class EntityDirectory
{
public:
	static void Add(NetEntity& inEntity);
	static void Remove(const NetEntity& inEntity);
	static NetEntity* Find(EntityId inId);
	static const std::vector<NetEntity*>& All();
	// The next number of that creator that nobody has.
	static EntityId NextId(std::uint32_t inCreator);
	static void Reset();
};

} // namespace engine
