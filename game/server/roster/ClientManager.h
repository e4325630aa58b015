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

// The server's roster: who may join, who is here, and what is kept of those who left. It stands in the server's start
// scene and survives all later ones. On a client there is none, and the static questions get an empty answer.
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
	// The client is still in the roster, and what it controlled still stands.
	engine::Event<ClientHolder&> OnClientLeaved;
	engine::Event<ClientHolder&> OnClientStartCreating;
	engine::Event<ClientHolder&> OnClientCreated;

	// --- Who is here, in the order of admission ---
	static std::vector<ClientHolder*> Clients();
	static int ClientsCount();
	std::vector<ClientHolder*> GetAllClients() const;
	// Those who left and may come back to their data.
	std::vector<ClientHolder*> GetAllDisconnectedClients() const;

	// None when there is no such client; nobody is found by an empty id.
	static ClientHolder* GetClient(const engine::Connection* inConnection);
	static ClientHolder* GetClient(const engine::SceneObject* inBody);
	static ClientHolder* GetClient(const engine::NetEntity* inEntity);
	static ClientHolder* GetClient(std::string_view inPlayFabId);
	ClientHolder* GetClientBySceneObject(const engine::SceneObject* inBody) const { return GetClient(inBody); }
	ClientHolder* GetClientByNetEntity(const engine::NetEntity* inEntity) const { return GetClient(inEntity); }

	// Coloured by the client's side, for texts with marks, or plain for all others.
	static std::string GetClientName(const ClientHolder* inClient, bool inIsColoured);
	std::string GetClientNameFromNetEntity(const engine::NetEntity* inEntity, bool inIsColoured) const;
	std::string GetClientNameFromSceneObject(const engine::SceneObject* inBody, bool inIsColoured) const;

	// --- What they are like; only clients with player data count ---
	static int CountClients(MultiplayerDefs::Side inSide);
	// The client's place among those of its side, or -1.
	static int GetSideIndex(const ClientHolder* inClient);
	// How good bots are to be; at least 1.
	static int ReferenceLevel();
	static int GetAccumulatedVictories(MultiplayerDefs::Side inSide);

	static MatchmakingSide GetOppositeMatchmakingSide(MatchmakingSide inSide);

	// --- Bodies ---
	void UpdateClientStartCreating(const engine::NetEntity* inEntity, engine::SceneObject* inBody);
	void UpdateClientSceneObject(const engine::NetEntity* inEntity, engine::SceneObject* inBody);

	// --- Sending away ---
	static void DisconnectClient(engine::Connection* outConnection);
	// The token holds a text key, which the client looks up.
	static void DisconnectClient(engine::Connection* outConnection, NetDisconnectToken inToken);
	// Those without a body.
	static void DisconnectNotLoadedClients();

	// --- The match ---
	// From the first round on only those come in who have been here before.
	static bool IsMatchLocked();
	static void SetIsMatchLocked(bool inIsLocked);
	static bool GamemodeAndMapSet();
	static void SetGamemodeAndMapSet(bool inIsSet);
	static bool IsServerReady() { return false; }

	// Redeemed matchmaking tickets, less those who left.
	int RedeemedClientCount = 0;
	static void DecrementRedeemedClientCount();

	void HandleCreated() override;
	void HandleDestroyed() override;
	void Connected(engine::Connection& inConnection) override;
	void ConnectRequest(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken) override;
	void Disconnected(engine::Connection& inConnection) override;

private:
	// Why somebody cannot come in.
	struct Objection
	{
		const char* Key; // for the client
		const char* LogLine;
	};

	template <class Condition>
	static ClientHolder* Find(const Condition& inCondition);

	const Objection* FindObjection(const std::string& inPlayFabId) const;
	bool HasLeft(const std::string& inPlayFabId) const;
	// Nobody is in the roster before matchmaking has confirmed his ticket.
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
	// The ids of those who left before the match had data of them. They come back as if they were new.
	std::vector<std::string> m_LeftWithoutData;
	bool m_IsMatchLocked = false;
	bool m_GameModeAndMapSet = false;
};
