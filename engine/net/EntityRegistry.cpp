#include "engine/net/EntityRegistry.h"

#include "engine/net/NetEntity.h"

#include <algorithm>
#include <unordered_map>

namespace engine
{

namespace
{

struct Attached
{
	std::unordered_map<EntityId, NetEntity*> ById;
	std::vector<NetEntity*> InOrder;
	EntityId LastNumber = 0;
	std::vector<std::size_t*> Cursors; // positions of the running ForEach calls
};

Attached& TheAttached()
{
	// Never destroyed: if the process ends during a session, entities still remove themselves from here.
	static Attached& attached = *new Attached;
	return attached;
}

} // namespace

void EntityRegistry::Add(NetEntity& inEntity)
{
	TheAttached().ById[inEntity.Id()] = &inEntity;
	TheAttached().InOrder.push_back(&inEntity);
}

void EntityRegistry::Remove(const NetEntity& inEntity)
{
	Attached& attached = TheAttached();
	attached.ById.erase(inEntity.Id());
	const auto found = std::find(attached.InOrder.begin(), attached.InOrder.end(), &inEntity);
	if (found == attached.InOrder.end())
	{
		return;
	}
	const auto index = static_cast<std::size_t>(found - attached.InOrder.begin());
	attached.InOrder.erase(found);
	for (std::size_t* cursor : attached.Cursors)
	{
		*cursor -= index < *cursor ? 1 : 0;
	}
}

void EntityRegistry::ForEach(const std::function<void(NetEntity&)>& inCall)
{
	std::size_t next = 0;
	TheAttached().Cursors.push_back(&next);
	while (next < TheAttached().InOrder.size())
	{
		NetEntity& entity = *TheAttached().InOrder[next];
		++next;
		inCall(entity);
	}
	TheAttached().Cursors.pop_back();
}

NetEntity* EntityRegistry::Find(EntityId inId)
{
	const auto found = TheAttached().ById.find(inId);
	return found != TheAttached().ById.end() ? found->second : nullptr;
}

const std::vector<NetEntity*>& EntityRegistry::All()
{
	return TheAttached().InOrder;
}

EntityId EntityRegistry::NextId(std::uint32_t inCreator)
{
	constexpr EntityId NUMBERS = 1u << ENTITY_NUMBER_BITS;
	EntityId& last = TheAttached().LastNumber;
	do
	{
		last = last + 1 < NUMBERS ? last + 1 : 1;
	} while (Find(inCreator << ENTITY_NUMBER_BITS | last) != nullptr);
	return inCreator << ENTITY_NUMBER_BITS | last;
}

void EntityRegistry::Reset()
{
	TheAttached() = {};
}

EntityRef::EntityRef(const NetEntity* inEntity) : m_Id(inEntity != nullptr ? inEntity->Id() : 0)
{
}

NetEntity* EntityRef::Get() const
{
	return m_Id != 0 ? EntityRegistry::Find(m_Id) : nullptr;
}

} // namespace engine
