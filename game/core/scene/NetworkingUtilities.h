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
// Whether the networked entity that the component belongs to is this player's, for as long as it lives; without a
// network everything is.
bool IsController(const engine::Component& inComponent);
// Whether what is decided here about it counts right now. The server turns a deaf ear to a client that has fallen
// silent, until both are sure of each other again.
bool AcceptsCommands(const engine::Component& inComponent);

} // namespace NetworkingUtilities
