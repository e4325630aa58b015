#include "game/server/roster/ClientManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/matchmaking/ThrottledLog.h"
#include "game/core/text/RichText.h"
#include "game/core/text/Timestamp.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/NetHashLoader.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/server/lobby/LobbyRegistration.h"
#include "game/server/roster/NMMJoinHandler.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <algorithm>
#include <optional>

using engine::Log;
using MultiplayerDefs::Side;

namespace
{

const engine::Registration<ClientManager> CLIENT_MANAGER_REGISTRATION("ClientManager");

// Seconds without packets after which a player who connects again replaces their old connection. Without tickets, only
// this protects a connected player from another client that uses their ID.
constexpr double LOST_CONNECTION_TIMEOUT = 3.0;
// Matchmaking reserves the player's slot for that long.
constexpr double MAX_WAIT_FOR_LOBBY = 30.0;
// How many players who left are remembered, so that they can rejoin.
constexpr std::size_t MAX_LEAVERS = 32;

std::string IdIn(const engine::TokenHandle& inToken)
{
	const auto* token = dynamic_cast<const NetConnectToken*>(inToken.get());
	return token != nullptr ? token->PlayFabId : std::string();
}

bool IsStillThere(const ClientHolder& inPresent)
{
	return !LobbyRegistration::IsUsed() && inPresent.m_Connection &&
	       inPresent.m_Connection->SilentSeconds() < LOST_CONNECTION_TIMEOUT;
}

// Tickets may be confirmed out of order. The player uses their latest connection.
bool IsOlder(const engine::Connection& inConnection, const ClientHolder* inPresent)
{
	return inPresent != nullptr && inPresent->m_Connection && inPresent->m_Connection->Id() > inConnection.Id();
}

bool IsClientValid(const engine::Connection& inConnection)
{
	const auto* token = dynamic_cast<const NetConnectToken*>(inConnection.ConnectToken().get());
	if (token == nullptr || token->NetHash.empty())
	{
		return false;
	}
	if (NetConnectToken::IsDeveloperValue(token->NetHash))
	{
		ThrottledLog::Information("Client Hash: of a development build");
		return true;
	}
	const bool isOfThisBuild = token->NetHash == NetHashLoader::LoadHashFromResource();
	// Log no other hash: it may be the secret of a development build for another server.
	ThrottledLog::Information("Client Hash: " + (isOfThisBuild ? token->NetHash : "of another build"));
	return isOfThisBuild;
}

std::string ReasonIn(const engine::TokenHandle& inToken)
{
	const auto* token = dynamic_cast<const NetDisconnectToken*>(inToken.get());
	return token != nullptr ? token->ErrorMessage : std::string();
}

template <class List>
void ForgetOldest(List& outLeavers)
{
	if (outLeavers.size() > MAX_LEAVERS)
	{
		outLeavers.erase(outLeavers.begin());
	}
}

std::vector<ClientHolder*> ToPointers(const std::vector<std::unique_ptr<ClientHolder>>& inHolders)
{
	std::vector<ClientHolder*> clients;
	for (const std::unique_ptr<ClientHolder>& holder : inHolders)
	{
		clients.push_back(holder.get());
	}
	return clients;
}

// The average over the clients for whose player data inFunction returns a number. Rounded down; 0 if there are no such
// clients.
template <class Function>
int Mean(const Function& inFunction)
{
	std::int64_t sum = 0;
	std::int64_t count = 0;
	for (const ClientHolder* client : ClientManager::Clients())
	{
		const std::optional<int> number =
		    client->m_PlayerData != nullptr ? inFunction(*client->m_PlayerData) : std::nullopt;
		if (number)
		{
			sum += *number;
			++count;
		}
	}
	return count > 0 ? static_cast<int>(sum / count) : 0;
}

bool IsOfSide(const ClientHolder& inClient, Side inSide)
{
	return inClient.m_PlayerData != nullptr && inClient.m_PlayerData->ActualSide == inSide;
}

} // namespace

void ClientManager::HandleCreated()
{
	s_Instance = this;
}

void ClientManager::HandleDestroyed()
{
	if (s_Instance == this)
	{
		s_Instance = nullptr;
	}
}

// --- Admission ---

const ClientManager::RefusalReason* ClientManager::FindRefusalReason(const std::string& inPlayFabId) const
{
	static constexpr RefusalReason ENDED = {"Error_Disconnected_Match_Ended", "--- Match ended, refusing new client."};
	static constexpr RefusalReason PRESENT = {"Error_Disconnected_Unable_To_Connect",
	                                          "--- Refusing a client who is connected already."};
	static constexpr RefusalReason FULL = {"Error_Disconnected_Unable_To_Connect",
	                                       "--- Refusing a client, the match is full."};

	static constexpr RefusalReason UNKNOWN = {"Error_Disconnected_Invalid_Player_Data",
	                                          "--- Refusing a client with an impossible id."};
	// The ID is part of every message about the player.
	constexpr std::size_t MAX_ID_LENGTH = 64;

	if (inPlayFabId.size() > MAX_ID_LENGTH)
	{
		return &UNKNOWN;
	}
	const ClientHolder* present = GetClient(inPlayFabId);
	if (present != nullptr && IsStillThere(*present))
	{
		return &PRESENT;
	}
	if (m_IsMatchLocked && present == nullptr && !HasLeft(inPlayFabId))
	{
		return &ENDED;
	}
	return present == nullptr && m_Clients.size() >= MaxPlayerCount ? &FULL : nullptr;
}

bool ClientManager::HasLeft(const std::string& inPlayFabId) const
{
	const auto isHis = [&](const auto& inClient) { return inClient->m_PlayFabID == inPlayFabId; };
	return !inPlayFabId.empty() &&
	       (std::any_of(m_DisconnectedClients.begin(), m_DisconnectedClients.end(), isHis) ||
	        std::find(m_LeftWithoutData.begin(), m_LeftWithoutData.end(), inPlayFabId) != m_LeftWithoutData.end());
}

void ClientManager::ConnectRequest(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken)
{
	if (const RefusalReason* objection = FindRefusalReason(IdIn(inToken)))
	{
		ThrottledLog::Error(objection->LogLine);
		engine::Network::Refuse(inEndPoint, std::make_shared<NetDisconnectToken>(objection->Key));
		return;
	}
	ThrottledLog::Warning("--- Accepting new client.");
	engine::Network::Accept(inEndPoint, inToken);
}

void ClientManager::Connected(engine::Connection& inConnection)
{
	ThrottledLog::Warning("--- Client connected.");
	inConnection.SetIsAdmitted(!LobbyRegistration::IsUsed());
	if (!IsClientValid(inConnection))
	{
		ThrottledLog::Error("--- The player has an invalid build hash.");
		DisconnectClient(&inConnection, NetDisconnectToken("Error_Disconnected_Update_Your_Game"));
		return;
	}
	if (LobbyRegistration::IsUsed())
	{
		StartTask(AdmitWithTicket(&inConnection));
	}
	else
	{
		Admit(std::make_unique<ClientHolder>(inConnection));
	}
}

engine::Task ClientManager::AdmitWithTicket(engine::Ref<engine::Connection> inConnection)
{
	auto client = std::make_unique<ClientHolder>(*inConnection);
	// Matchmaking sends the first players at once, but its response to this server may be late or lost. Tickets can't
	// be checked without the lobby's ID.
	engine::Until isLobbyKnown([inConnection, end = engine::Time::Real() + MAX_WAIT_FOR_LOBBY] {
		return !NMMServerSettings::LobbyId.empty() || !inConnection || engine::Time::Real() > end;
	});
	co_await isLobbyKnown;
	if (!inConnection)
	{
		co_return;
	}
	co_await NMMJoinHandler::NMMHandleJoin(inConnection, client.get());
	if (client->m_IsRedeemed)
	{
		co_await ClientHolder::LoadProfile(client.get());
		Admit(std::move(client));
	}
}

void ClientManager::Admit(std::unique_ptr<ClientHolder> inClient)
{
	const engine::Ref<engine::Connection> connection = inClient->m_Connection;
	// Other clients may have joined since the request was accepted.
	const RefusalReason* objection = FindRefusalReason(inClient->m_PlayFabID);
	if (!connection || objection != nullptr || IsOlder(*connection, GetClient(inClient->m_PlayFabID)))
	{
		RedeemedClientCount -= inClient->m_IsRedeemed;
		m_HasLostPlayer = m_HasLostPlayer || (!connection && inClient->m_IsRedeemed);
		DisconnectClient(connection.Get(), NetDisconnectToken(objection != nullptr ? objection->Key : ""));
		return;
	}
	connection->SetIsAdmitted(true);
	if (ClientHolder* client = RegisterClient(std::move(inClient)))
	{
		OnClientJoined(*client);
		OnClientsChanged();
	}
}

ClientHolder* ClientManager::RegisterClient(std::unique_ptr<ClientHolder> inClient)
{
	RemoveInvalidConnections();
	if (GetClient(inClient->m_Connection.Get()) != nullptr)
	{
		Log::Error("RegisterClient(): Already registered connection!");
		return nullptr;
	}
	if (ClientHolder* lost = GetClient(inClient->m_PlayFabID))
	{
		// The player's old connection ends here, even if the network has not noticed its loss yet.
		engine::Connection* connection = lost->m_Connection.Get();
		HandleLeaving(*lost);
		DisconnectClient(connection);
	}
	TakeOverData(*inClient);
	return m_Clients.emplace_back(std::move(inClient)).get();
}

void ClientManager::TakeOverData(ClientHolder& outClient)
{
	const auto earlier =
	    std::find_if(m_DisconnectedClients.begin(), m_DisconnectedClients.end(), [&](const auto& inClient) {
		    return !inClient->m_PlayFabID.empty() && inClient->m_PlayFabID == outClient.m_PlayFabID;
	    });
	if (earlier != m_DisconnectedClients.end())
	{
		outClient.m_PlayerData = (*earlier)->m_PlayerData;
		outClient.m_PlayerIconID = (*earlier)->m_PlayerIconID;
		outClient.m_Rejoined = true;
		m_DisconnectedClients.erase(earlier);
	}
	std::erase(m_LeftWithoutData, outClient.m_PlayFabID);
}

// --- Leaving ---

void ClientManager::Disconnected(engine::Connection& inConnection)
{
	ThrottledLog::Warning("--- Client disconnected. " + ReasonIn(inConnection.DisconnectToken()) +
	                      " Time: " + NetStateUtils::GetTimestampAsString());
	if (ClientHolder* client = GetClient(&inConnection))
	{
		HandleLeaving(*client);
	}
	RemoveInvalidConnections();
	OnClientsChanged();
}

void ClientManager::HandleLeaving(ClientHolder& inClient)
{
	OnClientLeaved(inClient);
	UnregisterClient(inClient);
}

void ClientManager::RemoveInvalidConnections()
{
	ThrottledLog::Warning("--- RemoveInvalidConnections start: " + std::to_string(m_Clients.size()));
	for (ClientHolder* client : GetAllClients())
	{
		if (!client->m_Connection)
		{
			UnregisterClient(*client);
		}
	}
	ThrottledLog::Warning("--- RemoveInvalidConnections end: " + std::to_string(m_Clients.size()));
}

void ClientManager::UnregisterClient(ClientHolder& inClient)
{
	ThrottledLog::Warning("--- UnregisterClient start: " + std::to_string(m_Clients.size()));
	if (inClient.m_Player)
	{
		engine::Network::Destroy(inClient.m_Player->Holder());
	}
	const auto place = std::find_if(m_Clients.begin(), m_Clients.end(),
	                                [&](const auto& inHolder) { return inHolder.get() == &inClient; });
	std::unique_ptr<ClientHolder> holder = std::move(*place);
	m_Clients.erase(place);
	RedeemedClientCount -= holder->m_IsRedeemed;
	if (holder->m_PlayerData != nullptr)
	{
		m_DisconnectedClients.push_back(std::move(holder));
	}
	else
	{
		m_LeftWithoutData.push_back(holder->m_PlayFabID);
	}
	// Limit the lists: without accounts, clients may join and leave under ever new names. Once the match has begun,
	// only earlier players can join.
	ForgetOldest(m_DisconnectedClients);
	ForgetOldest(m_LeftWithoutData);
	ThrottledLog::Warning("--- UnregisterClient end: " + std::to_string(m_Clients.size()));
}

void ClientManager::DisconnectClient(engine::Connection* outConnection)
{
	if (outConnection != nullptr)
	{
		ThrottledLog::Error("--- DisconnectClient with no reason.");
		outConnection->Disconnect();
	}
}

void ClientManager::DisconnectClient(engine::Connection* outConnection, NetDisconnectToken inToken)
{
	if (outConnection != nullptr)
	{
		ThrottledLog::Information("--- DisconnectClient, reason: " + inToken.ErrorMessage);
		outConnection->Disconnect(std::make_shared<NetDisconnectToken>(std::move(inToken)));
	}
}

void ClientManager::DisconnectNotLoadedClients()
{
	for (const ClientHolder* client : Clients())
	{
		if (!client->m_PlayerSceneObject)
		{
			Log::Error("Client not loaded yet - client will be disconnected");
			DisconnectClient(client->m_Connection.Get(), NetDisconnectToken("Error_Disconnected_Unable_To_Connect"));
		}
	}
}

// --- Connected clients ---

std::vector<ClientHolder*> ClientManager::Clients()
{
	return s_Instance != nullptr ? s_Instance->GetAllClients() : std::vector<ClientHolder*>();
}

int ClientManager::ClientsCount()
{
	return s_Instance != nullptr ? static_cast<int>(s_Instance->m_Clients.size()) : 0;
}

std::vector<ClientHolder*> ClientManager::GetAllClients() const
{
	return ToPointers(m_Clients);
}

std::vector<ClientHolder*> ClientManager::GetAllDisconnectedClients() const
{
	return ToPointers(m_DisconnectedClients);
}

template <class Condition>
ClientHolder* ClientManager::Find(const Condition& inCondition)
{
	if (s_Instance != nullptr)
	{
		for (const std::unique_ptr<ClientHolder>& client : s_Instance->m_Clients)
		{
			if (inCondition(*client))
			{
				return client.get();
			}
		}
	}
	return nullptr;
}

ClientHolder* ClientManager::GetClient(const engine::Connection* inConnection)
{
	return Find(
	    [&](const ClientHolder& inClient) { return inConnection != nullptr && inClient.m_Connection == inConnection; });
}

ClientHolder* ClientManager::GetClient(const engine::SceneObject* inBody)
{
	return Find(
	    [&](const ClientHolder& inClient) { return inBody != nullptr && inClient.m_PlayerSceneObject == inBody; });
}

ClientHolder* ClientManager::GetClient(const engine::NetEntity* inEntity)
{
	return Find([&](const ClientHolder& inClient) { return inEntity != nullptr && inClient.m_Player == inEntity; });
}

ClientHolder* ClientManager::GetClient(std::string_view inPlayFabId)
{
	return Find(
	    [&](const ClientHolder& inClient) { return !inPlayFabId.empty() && inClient.m_PlayFabID == inPlayFabId; });
}

std::string ClientManager::GetClientName(const ClientHolder* inClient, bool inIsColoured)
{
	if (inClient == nullptr)
	{
		return UnknownClient;
	}
	return inIsColoured ? RichText::Coloured(IsOfSide(*inClient, Side::SideBlue) ? ColorDefs::CopBlueHex
	                                                                             : ColorDefs::HeisterRedHex,
	                                         inClient->m_PlayerName)
	                    : inClient->m_PlayerName;
}

std::string ClientManager::GetClientNameFromNetEntity(const engine::NetEntity* inEntity, bool inIsColoured) const
{
	return GetClientName(GetClient(inEntity), inIsColoured);
}

std::string ClientManager::GetClientNameFromSceneObject(const engine::SceneObject* inBody, bool inIsColoured) const
{
	return GetClientName(GetClient(inBody), inIsColoured);
}

// --- Properties of the clients ---

int ClientManager::CountClients(Side inSide)
{
	const std::vector<ClientHolder*> clients = Clients();
	return static_cast<int>(std::count_if(clients.begin(), clients.end(),
	                                      [&](const ClientHolder* inClient) { return IsOfSide(*inClient, inSide); }));
}

int ClientManager::GetSideIndex(const ClientHolder* inClient)
{
	int index = 0;
	for (const ClientHolder* client : Clients())
	{
		if (client == inClient)
		{
			return client->m_PlayerData != nullptr ? index : -1;
		}
		index += inClient != nullptr && inClient->m_PlayerData != nullptr &&
		         IsOfSide(*client, inClient->m_PlayerData->ActualSide);
	}
	return -1;
}

int ClientManager::ReferenceLevel()
{
	const bool isRegular = GameDefs::GameMode::ModeType() == GameDefs::GameMode::GameModeType::Regular;
	return std::max(1, Mean([&](const PlayerDataHolder& inData) {
		                return std::optional(isRegular ? inData.RankID : inData.ACVP);
	                }));
}

int ClientManager::GetAccumulatedVictories(Side inSide)
{
	return Mean([&](const PlayerDataHolder& inData) {
		return inData.ActualSide == inSide ? std::optional(std::max(inData.AccumulatedVictories, 0)) : std::nullopt;
	});
}

MatchmakingSide ClientManager::GetOppositeMatchmakingSide(MatchmakingSide inSide)
{
	switch (inSide)
	{
	case MatchmakingSide::SideA:
		return MatchmakingSide::SideB;
	case MatchmakingSide::SideB:
		return MatchmakingSide::SideA;
	default:
		return MatchmakingSide::SideUnknown;
	}
}

// --- Characters ---

void ClientManager::UpdateClientStartCreating(const engine::NetEntity* inEntity, engine::SceneObject* inBody)
{
	SetBody(inEntity, inBody, OnClientStartCreating);
}

void ClientManager::UpdateClientSceneObject(const engine::NetEntity* inEntity, engine::SceneObject* inBody)
{
	SetBody(inEntity, inBody, OnClientCreated);
}

void ClientManager::SetBody(const engine::NetEntity* inEntity, engine::SceneObject* inBody,
                            const engine::Event<ClientHolder&>& inEvent)
{
	if (inEntity == nullptr)
	{
		Log::Error("A client's character has no entity");
		return;
	}
	if (ClientHolder* client = GetClient(inEntity))
	{
		client->m_PlayerSceneObject = inBody;
		inEvent(*client);
	}
}

// --- The match ---

bool ClientManager::IsMatchLocked()
{
	return s_Instance != nullptr && s_Instance->m_IsMatchLocked;
}

void ClientManager::SetIsMatchLocked(bool inIsLocked)
{
	if (s_Instance != nullptr)
	{
		s_Instance->m_IsMatchLocked = inIsLocked;
		Log::Warning("--- IsMatchLocked is now true, all new clients will be refused.");
	}
}

bool ClientManager::GamemodeAndMapSet()
{
	return s_Instance != nullptr && s_Instance->m_GameModeAndMapSet;
}

void ClientManager::SetGamemodeAndMapSet(bool inIsSet)
{
	if (s_Instance == nullptr)
	{
		Log::Error("ClientManager.Instance == null");
		return;
	}
	s_Instance->m_GameModeAndMapSet = inIsSet;
}

void ClientManager::DecrementRedeemedClientCount()
{
	if (s_Instance != nullptr)
	{
		--s_Instance->RedeemedClientCount;
	}
}

bool ClientManager::HasLostPlayer()
{
	return s_Instance != nullptr && s_Instance->m_HasLostPlayer;
}
