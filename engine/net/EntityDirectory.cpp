#include "engine/net/EntityDirectory.h"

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
};

Attached& TheAttached()
{
	// Never destroyed: a process that ends in the middle of a session still takes its entities from here.
	static Attached& attached = *new Attached;
	return attached;
}

} // namespace

void EntityDirectory::Add(NetEntity& inEntity)
{
	TheAttached().ById[inEntity.Id()] = &inEntity;
	TheAttached().InOrder.push_back(&inEntity);
}

void EntityDirectory::Remove(const NetEntity& inEntity)
{
	TheAttached().ById.erase(inEntity.Id());
	std::erase(TheAttached().InOrder, &inEntity);
}

NetEntity* EntityDirectory::Find(EntityId inId)
{
	const auto found = TheAttached().ById.find(inId);
	return found != TheAttached().ById.end() ? found->second : nullptr;
}

const std::vector<NetEntity*>& EntityDirectory::All()
{
	return TheAttached().InOrder;
}

EntityId EntityDirectory::NextId(std::uint32_t inCreator)
{
	constexpr EntityId NUMBERS = 1u << ENTITY_NUMBER_BITS;
	EntityId& last = TheAttached().LastNumber;
	do
	{
		last = last + 1 < NUMBERS ? last + 1 : 1;
	} while (Find(inCreator << ENTITY_NUMBER_BITS | last) != nullptr);
	return inCreator << ENTITY_NUMBER_BITS | last;
}

void EntityDirectory::Reset()
{
	TheAttached() = {};
}

EntityRef::EntityRef(const NetEntity* inEntity) : m_Id(inEntity != nullptr ? inEntity->Id() : 0)
{
}

NetEntity* EntityRef::Get() const
{
	return m_Id != 0 ? EntityDirectory::Find(m_Id) : nullptr;
}

} // namespace engine
