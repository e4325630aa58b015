#pragma once

#include "engine/net/EndPoint.h"

#include <string>

class Board;

// Starts the network for the processes of a test on this machine. Both functions throw if it doesn't start.
namespace LocalNetwork
{

// Starts a server at a free port, and writes the port on the board.
void StartServer(Board& outBoard);
// Starts a client and returns the server's address. inPortKey names another port if the connection goes through a
// relay.
engine::EndPoint StartClient(const Board& inBoard, const std::string& inPortKey = "port");

} // namespace LocalNetwork
