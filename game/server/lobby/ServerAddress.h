#pragma once

#include "game/server/lobby/NetClientOperations.h"

#include <memory>
#include <string>

// The default port of a server.
inline constexpr int DEBUG_START_PORT = 27000;

// Converts the address texts of a match to the network address of its server.
class ServerAddress
{
public:
	using Result = std::shared_ptr<NetClientOperations::NetConnectionResult>;

	static constexpr double PING_TESTING_DURATION = 10.0; // seconds

	// Addresses that can't be parsed are reported in outResult and stay empty.
	static engine::EndPoint GetUdpEndPoint(NetClientOperations::NetConnectionResult& outResult,
	                                       const std::string& inIPv4, const std::string& inIPv6, std::uint16_t inPort);
	static bool ResolveIPv4(NetClientOperations::NetConnectionResult& outResult, const std::string& inHost,
	                        std::uint32_t& outAddress);
	static bool ResolveIPv6(NetClientOperations::NetConnectionResult& outResult, const std::string& inHost,
	                        engine::EndPoint& outEndPoint);
	static std::string GetIPAddress(const engine::EndPoint& inEndPoint);

	// --- Not called yet ---
	static void LogIPVersion(const engine::EndPoint& inEndPoint);
	// In networks that only support IPv6, pings the server at its IPv4 address and at the IPv6 address made from that
	// (NAT64). Uses IPv4 only if just that one responds. Runs as tasks of inRunner.
	static engine::Task ValidateEndPoint(engine::Ref<engine::Component> inRunner, Result outResult,
	                                     engine::EndPoint inEndPoint);

private:
	static engine::Task TryToPingServer(Result outResult, engine::EndPoint inEndPoint,
	                                    bool NetClientOperations::NetConnectionResult::*outPassed);
};
