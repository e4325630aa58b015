#pragma once

#include "engine/core/Event.h"
#include "game/net/schema/EventListeners.h"
#include "game/server/roster/ClientHolder.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}

struct NetDisconnectToken;

// The server's roster: decides who can join, lists the connected players, and keeps the data of those who left. Part of
// the server's start scene; survives scene loads. Clients have no instance, so the static functions return empty
// results there.
class ClientManager final : public GlobalEventListener
{
public:
	using ClientHolder = ::ClientHolder;
	using MatchmakingSide = ::MatchmakingSide;

	static constexpr int MaxPlayerCount = 8;
	static constexpr const char* UnknownClient = "unknown client";

	static ClientManager* Instance() { return s_Instance; }

	engine::Event<> OnClientsChanged;
	engine::Event<ClientHolder&> OnClientJoined;
	// Raised while the client is still in the roster and its entity still exists.
	engine::Event<ClientHolder&> OnClientLeaved;
	engine::Event<ClientHolder&> OnClientStartCreating;
	engine::Event<ClientHolder&> OnClientCreated;

	// --- Connected clients, in the order of admission ---
	static std::vector<ClientHolder*> Clients();
	static int ClientsCount();
	std::vector<ClientHolder*> GetAllClients() const;
	// Players who left and can rejoin with their data.
	std::vector<ClientHolder*> GetAllDisconnectedClients() const;

	// Returns nullptr if there is no such client, and always for an empty ID.
	static ClientHolder* GetClient(const engine::Connection* inConnection);
	static ClientHolder* GetClient(const engine::SceneObject* inBody);
	static ClientHolder* GetClient(const engine::NetEntity* inEntity);
	static ClientHolder* GetClient(std::string_view inPlayFabId);

	// Coloured by the client's side (rich text), or plain.
	static std::string GetClientName(const ClientHolder* inClient, bool inIsColoured);

	// --- Properties of the clients; only those with player data count ---
	static int CountClients(MultiplayerDefs::Side inSide);
	// The client's index among those of its side, or -1.
	static int GetSideIndex(const ClientHolder* inClient);
	// How strong the bots should be: the players' average rank or victories, at least 1.
	static int ReferenceLevel();
	static int GetAccumulatedVictories(MultiplayerDefs::Side inSide);

	static MatchmakingSide GetOppositeMatchmakingSide(MatchmakingSide inSide);

	// --- Characters ---
	void UpdateClientStartCreating(const engine::NetEntity* inEntity, engine::SceneObject* inBody);
	void UpdateClientSceneObject(const engine::NetEntity* inEntity, engine::SceneObject* inBody);

	// --- Disconnecting ---
	static void DisconnectClient(engine::Connection* outConnection);
	// The token holds a text key, which the client looks up.
	static void DisconnectClient(engine::Connection* outConnection, NetDisconnectToken inToken);
	// Disconnects clients without a character.
	static void DisconnectNotLoadedClients();

	// --- The match ---
	// From the first round on, only players who have been here before can join.
	static bool IsMatchLocked();
	static void SetIsMatchLocked(bool inIsLocked);
	static bool GamemodeAndMapSet();
	static void SetGamemodeAndMapSet(bool inIsSet);

	// The number of connected players whose matchmaking ticket is redeemed.
	int RedeemedClientCount = 0;
	// Whether a player has left after the ticket was redeemed, but before joining. Matchmaking keeps their slot.
	static bool HasLostPlayer();

	void HandleCreated() override;
	void HandleDestroyed() override;
	void Connected(engine::Connection& inConnection) override;
	void ConnectRequest(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken) override;
	void Disconnected(engine::Connection& inConnection) override;

	// --- Not called yet ---
	ClientHolder* GetClientBySceneObject(const engine::SceneObject* inBody) const { return GetClient(inBody); }
	ClientHolder* GetClientByNetEntity(const engine::NetEntity* inEntity) const { return GetClient(inEntity); }
	std::string GetClientNameFromNetEntity(const engine::NetEntity* inEntity, bool inIsColoured) const;
	std::string GetClientNameFromSceneObject(const engine::SceneObject* inBody, bool inIsColoured) const;
	static bool IsServerReady() { return false; }
	static void DecrementRedeemedClientCount();

private:
	// Why a client can't join.
	struct RefusalReason
	{
		const char* Key; // text key for the client
		const char* LogLine;
	};

	template <class Condition>
	static ClientHolder* Find(const Condition& inCondition);

	const RefusalReason* FindRefusalReason(const std::string& inPlayFabId) const;
	bool HasLeft(const std::string& inPlayFabId) const;
	// Adds the client to the roster only after matchmaking has confirmed its ticket.
	engine::Task AdmitWithTicket(engine::Ref<engine::Connection> inConnection);
	void Admit(std::unique_ptr<ClientHolder> inClient);
	ClientHolder* RegisterClient(std::unique_ptr<ClientHolder> inClient);
	void TakeOverData(ClientHolder& outClient);
	void HandleLeaving(ClientHolder& inClient);
	void RemoveInvalidConnections();
	void UnregisterClient(ClientHolder& inClient);
	void SetBody(const engine::NetEntity* inEntity, engine::SceneObject* inBody,
	             const engine::Event<ClientHolder&>& inEvent);

	static inline ClientManager* s_Instance = nullptr;

	std::vector<std::unique_ptr<ClientHolder>> m_Clients;
	std::vector<std::unique_ptr<ClientHolder>> m_DisconnectedClients;
	// IDs of players who left before the match had data of them. They can rejoin, but start like new players.
	std::vector<std::string> m_LeftWithoutData;
	bool m_IsMatchLocked = false;
	bool m_GameModeAndMapSet = false;
	bool m_HasLostPlayer = false;
};
