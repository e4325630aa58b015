#include "tests/support/LocalNetwork.h"

#include "engine/net/Network.h"
#include "tests/support/Processes.h"

#include <stdexcept>

using engine::EndPoint;
using engine::Network;

namespace
{

void WaitUntilItRuns()
{
	if (!RunFramesUntil(&Network::IsRunning, 5.0))
	{
		throw std::runtime_error("the network does not start");
	}
}

} // namespace

void LocalNetwork::StartServer(Board& outBoard)
{
	Network::StartServer({EndPoint::LOOPBACK, 0, {}});
	WaitUntilItRuns();
	outBoard.Write("port", Network::LocalEndPoint().Port);
}

EndPoint LocalNetwork::StartClient(const Board& inBoard, const std::string& inPortKey)
{
	Network::StartClient();
	WaitUntilItRuns();
	return {EndPoint::LOOPBACK, static_cast<std::uint16_t>(std::stoi(inBoard.WaitFor(inPortKey))), {}};
}
