#pragma once

#include "game/server/lobby/NetClientOperations.h"

#include <memory>
#include <string>

// Where a server listens unless it is told otherwise.
inline constexpr int DEBUG_START_PORT = 27000;

// From the address texts of a match to the place on the network where its server listens.
class ServerAddress
{
public:
	using Result = std::shared_ptr<NetClientOperations::NetConnectionResult>;

	static constexpr double PING_TESTING_DURATION = 10.0; // seconds

	// What can't be read is told in the result and left at nothing.
	static engine::EndPoint GetUdpEndPoint(NetClientOperations::NetConnectionResult& outResult,
	                                       const std::string& inIPv4, const std::string& inIPv6, std::uint16_t inPort);
	static bool ResolveIPv4(NetClientOperations::NetConnectionResult& outResult, const std::string& inHost,
	                        std::uint32_t& outAddress);
	static bool ResolveIPv6(NetClientOperations::NetConnectionResult& outResult, const std::string& inHost,
	                        engine::EndPoint& outEndPoint);
	static std::string GetIPAddress(const engine::EndPoint& inEndPoint);
	static void LogIPVersion(const engine::EndPoint& inEndPoint);

	// Where the network knows only new addresses, the server is asked at both; the newer one that answers wins.
	static engine::Task ValidateEndPoint(Result outResult, engine::EndPoint inEndPoint);

private:
	static engine::Task TryToPingServer(Result outResult, engine::EndPoint inEndPoint,
	                                    bool NetClientOperations::NetConnectionResult::*outPassed);
};
