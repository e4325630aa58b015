#include "game/server/roster/ClientHolder.h"

#include "engine/core/Random.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "game/backend/matchmaking/ThrottledLog.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/core/text/TextValues.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/feed/MessageManager.h"

#include <algorithm>

namespace
{

// The highest values that the lobby can show.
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
		ThrottledLog::Error("The connect token is invalid");
	}
	outConnection.SetUserData(this);
}

ClientHolder::~ClientHolder() = default;

void ClientHolder::ReadToken(const NetConnectToken& inToken)
{
	m_PlayFabID = inToken.PlayFabId;
	SetName(inToken.PlayerName);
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
		ThrottledLog::Error("Player icon ID not received");
	}
}

void ClientHolder::SetName(const std::string& inName)
{
	// The kill feed uses this word for suicides, so it can't be a name.
	const bool isName = !inName.empty() && inName != MessageManager::YOURSELF;
	m_PlayerName = isName ? inName : "player_" + std::to_string(engine::Random::Range(0, 999));
}

engine::Task ClientHolder::LoadProfile(engine::Ref<ClientHolder> inClient)
{
	const auto profile = std::make_shared<PlayFabGetPlayerLoadouts>();
	co_await PlayFabServerPlayerData::GetPlayerLoadoutsServer(profile, inClient->m_PlayFabID);
	if (!profile->m_IsSuccessful || !inClient)
	{
		co_return;
	}
	inClient->SetName(profile->Name);
	inClient->m_RankId = std::clamp(profile->RankID, 0, MAX_RANK);
	if (int icon = 0; DataParsing::ParseInt(profile->Icon, icon) && icon > 0)
	{
		inClient->m_PlayerIconID = std::min(icon, MAX_ICON);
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
