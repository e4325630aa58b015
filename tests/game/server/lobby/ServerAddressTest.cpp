#include "game/server/lobby/ServerAddress.h"
#include "engine/core/Scene.h"
#include "engine/net/Ping.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

#include <array>

TEST(ServerAddressTest, AcceptsNumericAddressesOnly)
{
	struct Case
	{
		const char* IPv4;
		const char* IPv6;
		const char* Address; // that the client would connect to
		const char* Error;
	};
	const Case cases[] = {
	    {"10.1.2.3", "", "10.1.2.3", ""},
	    {"10.1.2.3", "2001:db8::7", "2001:db8::7", ""},
	    {"play.example", "", "0.0.0.0", "Failed to resolve hostname (IPv4): play.example"},
	    {"10.1.2.3", "10.1.2.3", "10.1.2.3", "Failed to resolve hostname (IPv6): 10.1.2.3"},
	};
	for (const Case& entry : cases)
	{
		LogLines log;
		NetClientOperations::NetConnectionResult result;
		const engine::EndPoint endPoint = ServerAddress::GetUdpEndPoint(result, entry.IPv4, entry.IPv6, 27000);
		EXPECT_EQ(ServerAddress::GetIPAddress(endPoint), entry.Address);
		EXPECT_EQ(endPoint.Port, 27000);
		EXPECT_EQ(result.m_Error, entry.Error);
	}
}

TEST(NetSessionUtilsTest, CombinedCallbackCallsBoth)
{
	std::string called;
	const auto first = [&] { called += "1"; };
	const auto second = [&] { called += "2"; };
	NetSessionUtils::Combine(first, second)();
	NetSessionUtils::Combine(nullptr, second)();
	NetSessionUtils::Combine(first, nullptr)();
	EXPECT_EQ(called, "1221");
	EXPECT_EQ(NetSessionUtils::Combine(nullptr, nullptr), nullptr);
}

TEST(PingTest, UnreachableAddressesDoNotRespond)
{
	engine::Ping old({.Address = 0xF0000001, .Port = 0, .Ipv6 = {}}); // 240.0.0.1
	engine::Ping converted({.Address = 0, .Port = 0, .Ipv6 = std::array<std::uint8_t, 16>{1}});
	EXPECT_FALSE(old.IsDone());
	EXPECT_FALSE(converted.IsDone());
}
