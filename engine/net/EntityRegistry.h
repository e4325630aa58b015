#pragma once

#include "engine/net/EntityRef.h"

#include <functional>
#include <vector>

namespace engine
{

class NetEntity;

// The entities attached on this peer, by ID and in the order of their attachment.
class EntityRegistry
{
public:
	static void Add(NetEntity& inEntity);
	static void Remove(const NetEntity& inEntity);
	static NetEntity* Find(EntityId inId);
	static const std::vector<NetEntity*>& All();
	// The callback may remove any entity, or add new ones, which are visited as well.
	static void ForEach(const std::function<void(NetEntity&)>& inCall);
	// Returns the next free ID of that creator.
	static EntityId NextId(std::uint32_t inCreator);
	static void Reset();
};

} // namespace engine
