#include "game/net/client/ServerAddress.h"
#include "engine/core/Scene.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

TEST(ServerAddressTest, ReadsNumbersOnly)
{
	struct Case
	{
		const char* IPv4;
		const char* IPv6;
		const char* Address; // what the client would speak to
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
