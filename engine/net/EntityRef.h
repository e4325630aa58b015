#pragma once

#include <cstdint>

namespace engine
{

class NetEntity;

// The ID of an attached entity, the same on every peer. The upper bits are the ID of the connection that created it (0:
// the server), so that clients can create entities without asking. 0 is no entity.
using EntityId = std::uint32_t;
inline constexpr int ENTITY_NUMBER_BITS = 20;

// Reference to an entity in messages and tokens. It is null while this peer does not have the entity, so a message may
// outlive it.
class EntityRef
{
public:
	EntityRef() = default;
	explicit EntityRef(EntityId inId) : m_Id(inId) {}
	// nullptr or a detached entity gives a null reference.
	EntityRef(const NetEntity* inEntity);

	NetEntity* Get() const;
	EntityId Id() const { return m_Id; }
	explicit operator bool() const { return Get() != nullptr; }
	bool operator==(const EntityRef&) const = default;

private:
	EntityId m_Id = 0;
};

} // namespace engine
