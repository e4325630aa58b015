#pragma once

#include "engine/core/Task.h"
#include "engine/net/EndPoint.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Connection;
}

// Starts the network of a client, connects it to a match and ends it again. Each of these is a task, and tells how it
// went in the record that it was given.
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
		// The server has answered at one of its addresses.
		bool m_ICMP_v4Passed = false;
		bool m_ICMP_v64Passed = false;
	};

	static constexpr double NET_OPERATION_TIMEOUT = 15.0; // seconds

	static engine::Task StartClient(std::shared_ptr<NetResult> outResult, engine::EndPoint inServer);
	// With the local player's name, rank and icon.
	static engine::Task ConnectToServer(std::shared_ptr<NetResult> outResult, engine::EndPoint inServer,
	                                    std::string inPlayFabId, std::string inMatchmakingTicket);
	static engine::Task Shutdown();

	// Numbers only, no names. 0 and false, or no bytes and false, for anything else.
	static bool ResolveIPAddress(const std::string& inHost, std::uint32_t& outAddress);
	static bool ResolveIPAddress(const std::string& inHost, std::vector<std::uint8_t>& outBytes);
};

namespace NetSessionExtension
{

// On the server; without the one given.
int ClientConnectionCount(const engine::Connection* inExcluded = nullptr);

} // namespace NetSessionExtension

namespace NetSessionUtils
{

// Calls both; none for two times none.
std::function<void()> Combine(std::function<void()> inFirst, std::function<void()> inSecond);

} // namespace NetSessionUtils
