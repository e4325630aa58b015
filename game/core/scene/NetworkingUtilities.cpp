#include "game/core/scene/NetworkingUtilities.h"

#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/core/scene/NetEntityPointer.h"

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
	if (!IsMultiplayerRunning())
	{
		return true;
	}
	const auto* pointer = inComponent.GetComponentInParents<NetEntityPointer>();
	return pointer != nullptr && pointer->NetEntity() != nullptr && pointer->NetEntity()->HasControl();
}
