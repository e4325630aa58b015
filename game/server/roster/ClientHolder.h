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

// The side for which matchmaking sent a player. A plays the heisters first.
enum class MatchmakingSide : int
{
	SideA = 0,
	SideB = 1,
	SideUnknown = 2
};

// One player in the server's roster. Keep it as a `Ref`: it is gone once the player has left for good.
struct ClientHolder final : engine::Trackable
{
	// From now on the connection's user data is this holder.
	explicit ClientHolder(engine::Connection& outConnection);
	~ClientHolder() override;

	engine::Ref<engine::Connection> m_Connection;
	std::string m_PlayFabID; // the player's id at the backend; may be empty
	std::string m_PlayerName;
	int m_PlayerIconID = 0;
	int m_RankId = 0;
	int m_EliteRankPosition = 0;
	std::string m_LobbyId;
	std::string m_MatchmakeTicket; // or rather the proof that he has one
	MatchmakingSide m_MatchmakingSide = MatchmakingSide::SideUnknown;
	bool m_IsRedeemed = false; // matchmaking has confirmed the ticket
	bool m_Rejoined = false;   // it goes on with the data of an earlier connection
	int m_Choices = 0;         // of a character, for the coming round

	std::shared_ptr<PlayerDataHolder> m_PlayerData;       // none until the game mode has made it
	engine::Ref<engine::NetEntity> m_Player;              // what the client controls
	engine::Ref<engine::SceneObject> m_PlayerSceneObject; // the body, once it is being created

	// The entity and the body.
	void ClearData();
	// From the beginning of the ticket.
	void AssignSideFromMatchmakingAPI();
	// What the backend knows of the player replaces what his connect token claims.
	static engine::Task LoadProfile(engine::Ref<ClientHolder> inClient);
	// Icons come with the connect token, or the profile.
	void LoadPlayerIconFromPlayFab() {}

private:
	void ReadToken(const NetConnectToken& inToken);
	void SetName(const std::string& inName);
};
