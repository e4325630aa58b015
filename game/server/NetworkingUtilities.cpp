#include "game/server/NetworkingUtilities.h"

bool NetworkingUtilities::IsMultiplayerRunning()
{
	return false;
}

bool NetworkingUtilities::IsServer()
{
	return false;
}

bool NetworkingUtilities::HasAuthority()
{
	return !IsMultiplayerRunning() || IsServer();
}

bool NetworkingUtilities::IsController(const engine::Component&)
{
	return !IsMultiplayerRunning();
}
