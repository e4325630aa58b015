#include "game/server/NetworkingUtilities.h"

#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"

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
	const engine::NetEntity* entity = inComponent.GetComponentInParents<engine::NetEntity>();
	return !IsMultiplayerRunning() || (entity != nullptr && entity->HasControl());
}
