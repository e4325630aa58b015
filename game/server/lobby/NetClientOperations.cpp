#include "game/server/lobby/NetClientOperations.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/NetHashLoader.h"
#include "game/net/schema/tokens/NetConnectToken.h"

#include <algorithm>
#include <arpa/inet.h>

using engine::Network;
using engine::Time;

namespace
{

std::shared_ptr<NetConnectToken> MakeToken(std::string inPlayFabId, std::string inMatchmakingTicket,
                                           std::string inLobbyId)
{
	const int rank = PfPlayerData::RankPoints.CurrentRankId;
	const std::string& development = NetConnectToken::DeveloperValue();
	auto token = std::make_shared<NetConnectToken>(
	    std::move(inPlayFabId), UserInfoHolder::UserName, rank, PfPlayerData::ElitePosition,
	    PfPlayerData::PlayerIconIndex, std::move(inMatchmakingTicket),
	    development.empty() ? NetHashLoader::LoadHashFromResource() : development);
	token->LobbyId = std::move(inLobbyId);
	return token;
}

std::string Describe(const engine::EndPoint& inServer)
{
	std::uint32_t words[2] = {};
	if (inServer.Ipv6)
	{
		std::copy_n(inServer.Ipv6->begin(), sizeof(words), reinterpret_cast<std::uint8_t*>(words));
	}
	return engine::EndPoint::AddressText(inServer.Address) + "|[" + std::to_string(words[0]) + "|" +
	       std::to_string(words[1]) + "]:" + std::to_string(inServer.Port);
}

} // namespace

engine::TaskOf<NetClientOperations::NetResult> NetClientOperations::StartClient(engine::EndPoint inServer)
{
	const double deadline = Time::Now() + NET_OPERATION_TIMEOUT;
	engine::EndPoint local;
	if (inServer.Ipv6)
	{
		local.Ipv6.emplace();
	}
	Network::StartClient(local);
	while (!Network::IsRunning() && Time::Now() < deadline)
	{
		co_await engine::NextFrame();
	}
	NetResult result;
	result.m_Success = Network::IsRunning();
	if (!result.m_Success)
	{
		result.m_Error = "Failed to start Client";
	}
	co_await engine::Seconds(0.5);
	co_return result;
}

engine::TaskOf<NetClientOperations::NetResult> NetClientOperations::ConnectToServer(engine::EndPoint inServer,
                                                                                    std::string inPlayFabId,
                                                                                    std::string inMatchmakingTicket,
                                                                                    std::string inLobbyId)
{
	double deadline = Time::Now() + NET_OPERATION_TIMEOUT;
	try
	{
		Network::Connect(inServer,
		                 MakeToken(std::move(inPlayFabId), std::move(inMatchmakingTicket), std::move(inLobbyId)));
	}
	catch (const std::exception& error)
	{
		engine::Log::Exception("connecting to the server", error);
		deadline = Time::Now() + 0.1;
	}
	while (!Network::IsConnected() && Time::Now() < deadline)
	{
		co_await engine::NextFrame();
	}
	NetResult result;
	result.m_Success = Network::IsConnected();
	if (!result.m_Success)
	{
		result.m_Error = "Failed to connect to Server: " + Describe(inServer);
	}
	co_return result;
}

engine::Task NetClientOperations::Shutdown()
{
	if (Network::IsRunning())
	{
		Network::Shutdown();
	}
	while (Network::IsRunning())
	{
		co_await engine::NextFrame();
	}
}

bool NetClientOperations::ResolveIPAddress(const std::string& inHost, std::uint32_t& outAddress)
{
	const std::optional<std::uint32_t> address = engine::EndPoint::ParseAddress(inHost);
	outAddress = address.value_or(0);
	return address.has_value();
}

bool NetClientOperations::ResolveIPAddress(const std::string& inHost, std::vector<std::uint8_t>& outBytes)
{
	for (const auto& [family, size] : {std::pair{AF_INET, 4}, std::pair{AF_INET6, 16}})
	{
		outBytes.resize(static_cast<std::size_t>(size));
		if (inet_pton(family, inHost.c_str(), outBytes.data()) == 1)
		{
			return true;
		}
	}
	outBytes.clear();
	return false;
}

int NetSessionExtension::ClientConnectionCount(const engine::Connection* inExcluded)
{
	const std::vector<engine::Connection*> clients = Network::Clients();
	return static_cast<int>(clients.size() - std::count(clients.begin(), clients.end(), inExcluded));
}

std::function<void()> NetSessionUtils::Combine(std::function<void()> inFirst, std::function<void()> inSecond)
{
	if (!inFirst || !inSecond)
	{
		return inFirst ? inFirst : inSecond;
	}
	return [first = std::move(inFirst), second = std::move(inSecond)] {
		first();
		second();
	};
}
