#pragma once

namespace engine
{
class Component;
}

// Which part this process plays in the match.
namespace NetworkingUtilities
{

bool IsMultiplayerRunning();
// False without a network as well.
bool IsServer();
// Who decides: the server, or this process when it plays without a network.
bool HasAuthority();
// Whether the networked entity that the component belongs to is steered from here; without a network everything is.
bool IsController(const engine::Component& inComponent);

} // namespace NetworkingUtilities
