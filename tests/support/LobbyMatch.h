#pragma once

#include "engine/net/EndPoint.h"
#include "engine/net/Transport.h"

#include <functional>
#include <memory>
#include <string>

class Board;
class ScriptedClient;

// A complete match on a server started as the program does, with scripted players who join through its lobby.
namespace LobbyMatch
{

// Writes its port on the board. The lobby waits inSecondsOfLobby for players.
void StartServer(Board& outBoard, const std::string& inMap, double inSecondsOfLobby);

using TransportFactory = std::function<std::unique_ptr<engine::Transport>()>;
std::unique_ptr<engine::Transport> OpenTransport();

// Joins as a scripted player. inPortKey names another port if the connection goes through a relay. Places alternate
// between the sides, and the players of a side choose different characters.
ScriptedClient& Join(const Board& inBoard, const std::string& inName, int inPlace,
                     const std::string& inPortKey = "port", const TransportFactory& inOpenTransport = OpenTransport);

} // namespace LobbyMatch
