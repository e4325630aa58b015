#pragma once

#include "engine/net/EndPoint.h"

#include <string>

class Board;

// How the parts of a test find each other on this machine. Both throw when the network does not start.
namespace LocalNetwork
{

// At a free port, which it writes on the board.
void StartServer(Board& outBoard);
// Gives the server's address. The key is another one when the way leads through a relay.
engine::EndPoint StartClient(const Board& inBoard, const std::string& inPortKey = "port");

} // namespace LocalNetwork
