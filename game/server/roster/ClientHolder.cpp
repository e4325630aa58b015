#include "game/server/roster/ClientHolder.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <algorithm>

namespace
{

// What the lobby can show.
constexpr int MAX_ICON = 127;
constexpr int MAX_RANK = 31;
constexpr int MAX_ELITE_POSITION = 2047;

} // namespace

ClientHolder::ClientHolder(engine::Connection& outConnection)
    : m_Connection(outConnection), m_PlayerIconID(engine::Random::Range(1, 4))
{
	if (const auto* token = dynamic_cast<const NetConnectToken*>(outConnection.ConnectToken().get()))
	{
		ReadToken(*token);
	}
	else
	{
		engine::Log::Error("The connect token is invalid");
	}
	outConnection.SetUserData(this);
}

ClientHolder::~ClientHolder() = default;

void ClientHolder::ReadToken(const NetConnectToken& inToken)
{
	m_PlayFabID = inToken.PlayFabId;
	m_PlayerName = inToken.PlayerName;
	if (m_PlayerName.empty())
	{
		m_PlayerName = "player_" + std::to_string(engine::Random::Range(0, 999));
	}
	m_RankId = std::clamp(inToken.RankId, 0, MAX_RANK);
	m_EliteRankPosition = std::clamp(inToken.ElitePosition, 0, MAX_ELITE_POSITION);
	m_MatchmakeTicket = inToken.MatchmakingTicket;
	m_LobbyId = inToken.LobbyId;
	AssignSideFromMatchmakingAPI();
	if (inToken.IconId > 0)
	{
		m_PlayerIconID = std::min<int>(inToken.IconId, MAX_ICON);
	}
	else
	{
		engine::Log::Error("Player icon ID not received");
	}
}

void ClientHolder::ClearData()
{
	m_Player = nullptr;
	m_PlayerSceneObject = nullptr;
}

void ClientHolder::AssignSideFromMatchmakingAPI()
{
	m_MatchmakingSide = m_MatchmakeTicket.starts_with("A-")   ? MatchmakingSide::SideA
	                    : m_MatchmakeTicket.starts_with("B-") ? MatchmakingSide::SideB
	                                                          : MatchmakingSide::SideUnknown;
}
