/*
 * Derives the role of this process from the network state, and the rights over a component from
 * the entity that its `NetEntityPointer` refers to.
 */
#include "game/core/scene/NetworkingUtilities.h"

#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/core/scene/NetEntityPointer.h"

namespace
{

const engine::NetEntity* EntityOf(const engine::Component& inComponent)
{
	const auto* pointer = inComponent.GetComponentInParents<NetEntityPointer>();
	// Also nullptr when the pointer component exists but refers to no entity.
	return pointer != nullptr ? pointer->NetEntity() : nullptr;
}

} // namespace

bool NetworkingUtilities::IsMultiplayerRunning()
{
	return engine::Network::IsRunning();
}

bool NetworkingUtilities::IsServer()
{
	return engine::Network::IsServer();
}

bool NetworkingUtilities::HasAuthority()
{
	return !IsMultiplayerRunning() || IsServer();
}

bool NetworkingUtilities::IsController(const engine::Component& inComponent)
{
	const engine::NetEntity* entity = EntityOf(inComponent);
	// With a network running, a component without an entity counts as not controlled.
	return !IsMultiplayerRunning() || (entity != nullptr && entity->IsController());
}

bool NetworkingUtilities::AcceptsCommands(const engine::Component& inComponent)
{
	const engine::NetEntity* entity = EntityOf(inComponent);
	// Authority is enough even without an entity; a client needs one that accepts commands.
	return HasAuthority() || (entity != nullptr && entity->AcceptsCommands());
}
