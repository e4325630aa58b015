#pragma once

namespace engine
{
class Component;
}

// Role of this process in the match.
namespace NetworkingUtilities
{

bool IsMultiplayerRunning();
// Also false without a network.
bool IsServer();
// Whether this process has authority: on the server, and in games without a network.
bool HasAuthority();
// Whether the component's network entity belongs to the local player. Always true without a network.
bool IsController(const engine::Component& inComponent);
// Whether commands for its entity are accepted now. The server ignores those of a client whose connection was silent,
// until it is confirmed again.
bool AcceptsCommands(const engine::Component& inComponent);

} // namespace NetworkingUtilities
