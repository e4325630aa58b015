#pragma once

#include "engine/core/Task.h"
#include "engine/net/EndPoint.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace engine
{
class Connection;
}

// Starts a client's network, connects it to a match and shuts it down.
class NetClientOperations
{
public:
	struct NetResult
	{
		bool m_Success = false;
		std::string m_Error; // for the log
	};
	struct NetConnectionResult : NetResult
	{
		engine::EndPoint m_ValidatedEndPoint;
		// The server has responded at its IPv4 address, or at the IPv6 address made from that (NAT64).
		bool m_ICMP_v4Passed = false;
		bool m_ICMP_v64Passed = false;
	};

	static constexpr double NET_OPERATION_TIMEOUT = 15.0; // seconds

	static engine::TaskOf<NetResult> StartClient(engine::EndPoint inServer);
	// Connects to the server and sends it the local player's name, rank and icon.
	static engine::TaskOf<NetResult> ConnectToServer(engine::EndPoint inServer, std::string inPlayFabId,
	                                                 std::string inMatchmakingTicket, std::string inLobbyId);
	static engine::Task Shutdown();

	// Accept only numeric addresses, no host names. For anything else they return false, and 0 or no bytes.
	static bool ResolveIPAddress(const std::string& inHost, std::uint32_t& outAddress);
	static bool ResolveIPAddress(const std::string& inHost, std::vector<std::uint8_t>& outBytes);
};

namespace NetSessionExtension
{

// The number of clients connected to this server, without inExcluded.
int ClientConnectionCount(const engine::Connection* inExcluded = nullptr);

} // namespace NetSessionExtension

namespace NetSessionUtils
{

// Returns a function that calls both. Either may be empty; if both are, so is the result.
std::function<void()> Combine(std::function<void()> inFirst, std::function<void()> inSecond);

} // namespace NetSessionUtils
