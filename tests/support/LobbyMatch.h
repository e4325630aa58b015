#pragma once

#include "engine/net/EndPoint.h"
#include "engine/net/Transport.h"

#include <functional>
#include <memory>
#include <string>

class Board;
class ScriptedClient;

// A whole match on a server as the program starts it, with players who come through its lobby and play by themselves.
namespace LobbyMatch
{

// Its port goes on the board. The lobby waits so many seconds for players.
void StartServer(Board& outBoard, const std::string& inMap, double inSecondsOfLobby);

using OpenLine = std::function<std::unique_ptr<engine::Transport>()>;
std::unique_ptr<engine::Transport> OpenUsualLine();

// A player's part. The key is that of another port when the way leads through a relay. The places are as in a match on
// one machine: the sides take turns, and on each of them everybody plays another character.
ScriptedClient& Join(const Board& inBoard, const std::string& inName, int inPlace,
                     const std::string& inPortKey = "port", const OpenLine& inOpenLine = OpenUsualLine);

} // namespace LobbyMatch
