#include "game/server/lobby/ServerAddress.h"

#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Ping.h"
#include "game/core/scene/IPv4ToIPv6.h"

#include <algorithm>

#include <arpa/inet.h>

using engine::EndPoint;
using engine::Log;

namespace
{

void Fail(NetClientOperations::NetConnectionResult& outResult, const std::string& inMessage)
{
	outResult.m_Error = inMessage;
	Log::Error(inMessage);
}

} // namespace

bool ServerAddress::ResolveIPv4(NetClientOperations::NetConnectionResult& outResult, const std::string& inHost,
                                std::uint32_t& outAddress)
{
	const bool isResolved = NetClientOperations::ResolveIPAddress(inHost, outAddress);
	if (!isResolved)
	{
		Fail(outResult, "Failed to resolve hostname (IPv4): " + inHost);
	}
	return isResolved;
}

bool ServerAddress::ResolveIPv6(NetClientOperations::NetConnectionResult& outResult, const std::string& inHost,
                                EndPoint& outEndPoint)
{
	std::vector<std::uint8_t> bytes;
	constexpr std::size_t LENGTH = 16;
	if (!NetClientOperations::ResolveIPAddress(inHost, bytes) || bytes.size() != LENGTH)
	{
		Fail(outResult, "Failed to resolve hostname (IPv6): " + inHost);
		return false;
	}
	std::copy(bytes.begin(), bytes.end(), outEndPoint.Ipv6.emplace().begin());
	return true;
}

EndPoint ServerAddress::GetUdpEndPoint(NetClientOperations::NetConnectionResult& outResult, const std::string& inIPv4,
                                       const std::string& inIPv6, std::uint16_t inPort)
{
	EndPoint endPoint;
	endPoint.Port = inPort;
	ResolveIPv4(outResult, inIPv4, endPoint.Address);
	// Most matches have no IPv6 address, which is no error.
	if (!inIPv6.empty())
	{
		ResolveIPv6(outResult, inIPv6, endPoint);
	}
	return endPoint;
}

std::string ServerAddress::GetIPAddress(const EndPoint& inEndPoint)
{
	char text[INET6_ADDRSTRLEN];
	return inEndPoint.Ipv6 ? ::inet_ntop(AF_INET6, inEndPoint.Ipv6->data(), text, sizeof(text))
	                       : EndPoint::AddressText(inEndPoint.Address);
}

void ServerAddress::LogIPVersion(const EndPoint& inEndPoint)
{
	Log::Information((inEndPoint.Ipv6 ? "Using IPv6: " : "Using IPv4: ") + GetIPAddress(inEndPoint));
}

engine::Task ServerAddress::ValidateEndPoint(engine::Ref<engine::Component> inRunner, Result outResult,
                                             EndPoint inEndPoint)
{
	using Connection = NetClientOperations::NetConnectionResult;
	const EndPoint old{.Address = inEndPoint.Address, .Port = inEndPoint.Port, .Ipv6 = {}};
	const EndPoint converted{
	    .Address = 0, .Port = inEndPoint.Port, .Ipv6 = IPv4ToIPv6::GetIPv64(EndPoint::AddressText(old.Address))};
	if (!converted.Ipv6)
	{
		outResult->m_ValidatedEndPoint = old;
		Log::Information("No Synthesized IPv6 -> returning IPv4");
		co_return;
	}
	const engine::TaskHandle first = inRunner->StartTask(TryToPingServer(outResult, old, &Connection::m_ICMP_v4Passed));
	const engine::TaskHandle second =
	    inRunner->StartTask(TryToPingServer(outResult, converted, &Connection::m_ICMP_v64Passed));
	co_await first;
	co_await second;
	outResult->m_ValidatedEndPoint = outResult->m_ICMP_v4Passed && !outResult->m_ICMP_v64Passed ? old : converted;
}

engine::Task ServerAddress::TryToPingServer(Result outResult, EndPoint inEndPoint,
                                            bool NetClientOperations::NetConnectionResult::*outPassed)
{
	const double end = engine::Time::Real() + PING_TESTING_DURATION;
	while (engine::Time::Real() < end)
	{
		engine::Ping ping(inEndPoint);
		co_await engine::RealSeconds(1.0);
		if (ping.IsDone())
		{
			(*outResult).*outPassed = true;
			co_return;
		}
	}
}
