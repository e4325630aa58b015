#include "game/backend/matchmaking/PlayFabLobby.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/GameMode.h"
#include "game/net/client/NetClientOperations.h"
#include "game/net/schema/BackendEvents.h"

using engine::Log;

namespace
{

// Shows the server that the ticket is this player's.
void Authenticate(const std::string& inTicket)
{
	const auto request = PF_RequestAuthorizationEvent::Create(engine::EventTargets::OnlyServer);
	request->SetAuthTicket(inTicket);
	request->SetPlayFabId(UserInfoHolder::CurrentClientPlayFabId);
	engine::Network::Send(request);
}

} // namespace

void PlayFabLobby::SetDirectServer(std::string inAddress, int inPort)
{
	s_DirectAddress = std::move(inAddress);
	s_DirectPort = inPort;
}

engine::Task PlayFabLobby::QuickJoinMatch2(Result outResult, std::string)
{
	outResult->m_IsSuccessful = false;
	engine::Task answer = QuickJoinCreateTheOtherPart({}, IsGroupToMatchmakeSet(), outResult);
	co_await std::move(answer);
}

engine::Task PlayFabLobby::QuickJoinCreateTheOtherPart(std::string, bool, Result outResult)
{
	co_await engine::NextFrame();
	if (!HasDirectServer())
	{
		Log::Information("NMM: TitleId is empty, cannot continue!");
		co_return;
	}
	SetServerSettings(s_DirectAddress, {}, s_DirectPort, "direct", {});
	s_Group.clear();
	outResult->m_IsSuccessful = true;
}

void PlayFabLobby::SetServerSettings(std::string inIPv4, std::string inIPv6, std::optional<int> inPort,
                                     std::string inLobbyId, std::string inTicket)
{
	CurrentServerHostNameIPv4 = std::move(inIPv4);
	CurrentServerHostNameIPv6 = std::move(inIPv6);
	CurrentServerPort = inPort;
	CurrentLobbyID = std::move(inLobbyId);
	s_Ticket = std::move(inTicket);
}

engine::Task PlayFabLobby::ConnectToServer(Result outResult)
{
	outResult->m_IsSuccessful = false;
	if (CurrentLobbyID.empty() || (CurrentServerHostNameIPv4.empty() && CurrentServerHostNameIPv6.empty()) ||
	    !CurrentServerPort)
	{
		outResult->m_ErrorMessage = "Null lobby, server or port";
		co_return;
	}
	engine::EndPoint server;
	if (!NetClientOperations::ResolveIPAddress(CurrentServerHostNameIPv4, server.Address))
	{
		// No address would mean this machine.
		outResult->m_ErrorMessage = "No server can be reached at '" + CurrentServerHostNameIPv4 + "'";
		co_return;
	}
	server.Port = static_cast<std::uint16_t>(*CurrentServerPort);

	const auto connection = std::make_shared<NetClientOperations::NetConnectionResult>();
	engine::Task start = NetClientOperations::StartClient(connection, server);
	co_await std::move(start);
	if (engine::Network::IsRunning())
	{
		engine::Task connect =
		    NetClientOperations::ConnectToServer(connection, server, UserInfoHolder::CurrentClientPlayFabId, s_Ticket);
		co_await std::move(connect);
	}
	outResult->m_IsSuccessful = connection->m_Success;
	outResult->m_ErrorMessage = connection->m_Error;
	if (outResult->m_IsSuccessful)
	{
		engine::Preferences::SetText("lobbyId", CurrentLobbyID);
		engine::Preferences::SetNumber("lobbyIdRejected", 0);
		if (!s_Ticket.empty())
		{
			Authenticate(s_Ticket);
		}
	}
}

void PlayFabLobby::UpdateMetrics(bool inIsSuccessful)
{
	Log::Information("Matchmaking: " + std::string(engine::EnumName(GameDefs::GameMode::ModeType())) + ", " +
	                 (inIsSuccessful ? "Success" : "Fail") + ", " +
	                 std::to_string(static_cast<int>(engine::Time::Now() - m_Beg)) + " s");
}
