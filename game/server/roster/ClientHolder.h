#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"

#include <memory>
#include <string>

namespace engine
{
class Connection;
class NetEntity;
class SceneObject;
} // namespace engine

struct NetConnectToken;
struct PlayerDataHolder;

// The side that matchmaking has assigned to a player. Side A plays the heisters first.
enum class MatchmakingSide : int
{
	SideA = 0,
	SideB = 1,
	SideUnknown = 2
};

// A player in the server's roster. Store it as a `Ref`, which is null once the player has left for good.
struct ClientHolder final : engine::Trackable
{
	// Sets this holder as the connection's user data.
	explicit ClientHolder(engine::Connection& outConnection);
	~ClientHolder() override;

	engine::Ref<engine::Connection> m_Connection;
	std::string m_PlayFabID; // backend ID; may be empty
	std::string m_PlayerName;
	int m_PlayerIconID = 0;
	int m_RankId = 0;
	int m_EliteRankPosition = 0;
	std::string m_LobbyId;
	std::string m_MatchmakeTicket; // actually a proof of the ticket
	MatchmakingSide m_MatchmakingSide = MatchmakingSide::SideUnknown;
	bool m_IsRedeemed = false; // matchmaking has confirmed the ticket
	bool m_Rejoined = false;   // reuses the data of an earlier connection
	int m_Choices = 0;         // characters chosen so far for the coming round

	std::shared_ptr<PlayerDataHolder> m_PlayerData;       // nullptr until the game mode has created it
	engine::Ref<engine::NetEntity> m_Player;              // the entity that the client controls
	engine::Ref<engine::SceneObject> m_PlayerSceneObject; // the character, once it is being created

	// Clears the entity and the character.
	void ClearData();
	// Reads the player's side from the prefix of the matchmaking ticket.
	void AssignSideFromMatchmakingAPI();
	// Replaces what the connect token claims by the profile that the backend has of the player.
	static engine::Task LoadProfile(engine::Ref<ClientHolder> inClient);

	// --- Not called yet ---
	// Empty: icons come with the connect token or the profile.
	void LoadPlayerIconFromPlayFab() {}

private:
	void ReadToken(const NetConnectToken& inToken);
	void SetName(const std::string& inName);
};
