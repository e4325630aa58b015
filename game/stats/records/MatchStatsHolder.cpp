// Recording. The summaries are in MatchStatsSummaries.cpp.

#include "game/stats/records/MatchStatsHolder.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "game/core/data/Guids.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <algorithm>
#include <set>

using engine::Log;
using MultiplayerDefs::Side;
using MultiplayerDefs::Team;
using ScoreDefs::EventType;

namespace
{

const engine::Registration<MatchStatsHolder> MATCH_STATS_HOLDER_REGISTRATION("MatchStatsHolder");

// Several hits to the head at the same time count as one headshot.
constexpr double SECONDS_BETWEEN_HEADSHOTS = 0.4;

int RoundTime()
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return mode != nullptr ? mode->RoundTime() : 0;
}

} // namespace

// --- Players ---

void MatchStatsHolder::HandleStarted()
{
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->OnClientCreated.Add(this, &MatchStatsHolder::OnClientCreated);
		roster->OnClientLeaved.Add(this, &MatchStatsHolder::OnClientLeaved);
	}
	if (GameModeAIManager* bots = GameModeAIManager::Instance())
	{
		bots->OnAICreated.Add(this, &MatchStatsHolder::OnAICreated);
		bots->OnAIDestroyed.Add(this, &MatchStatsHolder::OnAIDestroyed);
	}
}

void MatchStatsHolder::OnClientCreated(ClientHolder& inClient)
{
	if (inClient.m_PlayerData == nullptr)
	{
		return;
	}
	if (inClient.m_PlayFabID.empty())
	{
		const engine::Connection* connection = inClient.m_Connection.Get();
		Log::Error("Invalid PlayfabID: " + (connection != nullptr ? std::to_string(connection->Id()) : "none"));
	}
	InitializeIfNotPresent(inClient.m_PlayFabID, inClient.m_PlayerData->Team, inClient.m_PlayerData->ActualSide,
	                       inClient.m_PlayerName.empty() ? Guids::ToText(Guids::Generate()) : inClient.m_PlayerName);
	// In the second round, characters are created only after the round has begun.
	UpdatePlayerFavourites(inClient.m_PlayFabID, inClient.m_PlayerData->ActualBuild());
}

void MatchStatsHolder::OnAICreated(BotHolder& inBot)
{
	InitializeIfNotPresent(inBot.m_AIID, MultiplayerDefs::GetTeam(inBot.m_Side), inBot.m_Side, inBot.m_Name);
}

void MatchStatsHolder::OnAIDestroyed(BotHolder& inBot)
{
	InvalidateAI(inBot.m_AIID);
}

void MatchStatsHolder::InitializeIfNotPresent(const std::string& inPlayerId, Team inTeam, Side inSide,
                                              const std::string& inPlayerName)
{
	const std::string id = inPlayerId.empty() ? "ERROR" : inPlayerId;
	if (PlayerMatchStatsHolder* player = FindPlayer(id))
	{
		player->IsValid = true;
		if (player->ActualRoundStats() == nullptr || player->ActualRoundStats()->PlayerSide != inSide)
		{
			player->AddNewRound(inSide);
		}
		return;
	}
	PlayerMatchStatsHolder player;
	player.PlayerName = inPlayerName.empty() ? "Unknown" : inPlayerName;
	player.PlayerID = id;
	player.PlayerTeam = inTeam;
	FillPreviousRounds(player);
	player.AddNewRound(inSide);
	m_PlayerMatchStats.push_back(std::move(player));
	if (inPlayerName.empty())
	{
		Log::Warning("inPlayerName IsNullOrEmpty for inPlayFabId: " + id);
	}
}

void MatchStatsHolder::FillPreviousRounds(PlayerMatchStatsHolder& outPlayer) const
{
	int rounds = 0;
	for (const PlayerMatchStatsHolder& player : m_PlayerMatchStats)
	{
		rounds = std::max(rounds, player.RoundCount());
	}
	while (outPlayer.RoundCount() < rounds - 1)
	{
		outPlayer.AddNewRound(Side::NoSide);
	}
}

void MatchStatsHolder::InvalidateClient(const ClientHolder& inClient)
{
	// Players who leave between the rounds have finished the last one. Players who rejoin but leave before they get a
	// character have not played any longer.
	PlayerMatchStatsHolder* player = FindPlayer(inClient.m_PlayFabID);
	PlayerRoundStatsHolder* round = player != nullptr && player->IsValid ? player->ActualRoundStats() : nullptr;
	if (round != nullptr && !round->RoundFinished)
	{
		round->RoundDuration = RoundTime();
	}
	InvalidateAI(inClient.m_PlayFabID);
}

void MatchStatsHolder::InvalidateAI(const std::string& inPlayerId)
{
	if (PlayerMatchStatsHolder* player = FindPlayer(inPlayerId))
	{
		player->IsValid = false;
	}
}

PlayerMatchStatsHolder* MatchStatsHolder::FindPlayer(const std::string& inPlayerId)
{
	const auto found =
	    std::find_if(m_PlayerMatchStats.begin(), m_PlayerMatchStats.end(),
	                 [&](const PlayerMatchStatsHolder& inPlayer) { return inPlayer.PlayerID == inPlayerId; });
	return found != m_PlayerMatchStats.end() ? &*found : nullptr;
}

Team MatchStatsHolder::TeamOf(const std::string& inPlayerId)
{
	const PlayerMatchStatsHolder* player = Instance() != nullptr ? Instance()->FindPlayer(inPlayerId) : nullptr;
	return player != nullptr ? player->PlayerTeam : Team::NoTeam;
}

PlayerRoundStatsHolder* MatchStatsHolder::FindRound(const std::string& inPlayerId)
{
	PlayerMatchStatsHolder* player = FindPlayer(inPlayerId);
	return player != nullptr ? player->ActualRoundStats() : nullptr;
}

PlayerRoundStatsHolder* MatchStatsHolder::FindRunningRound(const std::string& inPlayerId)
{
	return m_IsReported ? nullptr : FindRound(inPlayerId);
}

MatchStatsHolder::TeamStatsHolder* MatchStatsHolder::FindTeam(Team inTeam)
{
	GameRoundStatsHolder* round = m_GameMatchStats.ActualRoundStats();
	return round != nullptr && !m_IsReported ? round->GetTeamStats(inTeam) : nullptr;
}

MatchStatsHolder::TeamStatsHolder* MatchStatsHolder::FindTeamOfSide(Side inSide)
{
	// Right after the swap, some players are still recorded with their previous side.
	const Team team = MultiplayerDefs::GetTeam(inSide);
	const bool isPlayed =
	    std::any_of(m_PlayerMatchStats.begin(), m_PlayerMatchStats.end(), [&](PlayerMatchStatsHolder& inPlayer) {
		    return inPlayer.IsValid && inPlayer.PlayerTeam == team && inPlayer.ActualRoundStats() != nullptr &&
		           inPlayer.ActualRoundStats()->PlayerSide == inSide;
	    });
	return isPlayed ? FindTeam(team) : nullptr;
}

// --- Rounds ---

void MatchStatsHolder::StartNewRound()
{
	m_GameMatchStats.AddNewRound();
	m_IsFirstBlood = false;
	m_IsReported = false;
	UpdatePlayerFavourites();
}

void MatchStatsHolder::UpdatePlayerFavourites()
{
	for (const ClientHolder* client : ClientManager::Clients())
	{
		const PlayerRoundStatsHolder* round = FindRound(client->m_PlayFabID);
		// Players without a character on their new side follow when they get it.
		if (round != nullptr && client->m_PlayerData != nullptr &&
		    client->m_PlayerData->ActualSide == round->PlayerSide)
		{
			UpdatePlayerFavourites(client->m_PlayFabID, client->m_PlayerData->ActualBuild());
		}
	}
}

void MatchStatsHolder::UpdatePlayerFavourites(const std::string& inPlayerId, const ClassBuild* inBuild)
{
	PlayerRoundStatsHolder* round = FindRound(inPlayerId);
	if (round != nullptr && inBuild != nullptr)
	{
		round->ClassBuild = *inBuild;
	}
}

// --- Events ---

void MatchStatsHolder::UpdatePlayerCounters(const std::string& inPlayerId, EventType inEvent)
{
	PlayerRoundStatsHolder* round = FindRunningRound(inPlayerId);
	if (round == nullptr)
	{
		return;
	}
	switch (inEvent)
	{
	case EventType::AssistedKill:
		++round->AssistedKills;
		break;
	case EventType::BulletHit:
		++round->BulletsHit;
		break;
	case EventType::BulletMissed:
		++round->BulletsMissed;
		break;
	case EventType::GrenadeThrown:
		++round->GrenadesThrown;
		break;
	case EventType::HeadShot:
		if (engine::Time::Now() > round->LastHeadShot + SECONDS_BETWEEN_HEADSHOTS)
		{
			round->LastHeadShot = engine::Time::Now();
			++round->HeadShots;
		}
		break;
	case EventType::Kill:
		OnPlayerKill(*round);
		break;
	case EventType::RoundEnded:
	{
		// Players who have reconnected and are still loading may have missed this round: their last one was on the
		// other side.
		const PlayerMatchStatsHolder& player = *FindPlayer(inPlayerId);
		if (player.IsValid || round->PlayerSide == MultiplayerDefs::GetSide(player.PlayerTeam))
		{
			round->RoundDuration = RoundTime();
			round->RoundFinished = true;
		}
		break;
	}
	case EventType::SafeStandardDrilled:
	case EventType::SafePremiumDrilled:
		OnPlayerSafeDrilled(*round);
		break;
	default:
		break;
	}
}

void MatchStatsHolder::OnPlayerKill(PlayerRoundStatsHolder& outRound)
{
	if (GameManager::CurrentGameMode() == nullptr)
	{
		return;
	}
	outRound.OnKill(RoundTime());
	outRound.IsFirstBlood |= !m_IsFirstBlood;
	m_IsFirstBlood = true;
}

void MatchStatsHolder::OnPlayerSafeDrilled(PlayerRoundStatsHolder& outRound)
{
	// The event is also reported for police who have jammed the drill.
	if (GameManager::CurrentGameMode() != nullptr && outRound.PlayerSide == Side::SideRed)
	{
		outRound.OnSafeDrilled(RoundTime());
	}
}

void MatchStatsHolder::UpdateTeamCounters(const std::string& inPlayerId, EventType inEvent)
{
	const PlayerMatchStatsHolder* player = FindPlayer(inPlayerId);
	TeamStatsHolder* team = player != nullptr ? FindTeam(player->PlayerTeam) : nullptr;
	if (team == nullptr)
	{
		return;
	}
	switch (inEvent)
	{
	case EventType::Kill:
		++team->Kills;
		[[fallthrough]];
	case EventType::AssistedKill:
	case EventType::SafeStandardDrilled:
	case EventType::SafePremiumDrilled:
		team->ScoreTeam += ScoreDefs::GetScore(inEvent);
		break;
	default:
		break;
	}
}

void MatchStatsHolder::OnPlayerDeath(const std::string& inPlayerId)
{
	PlayerRoundStatsHolder* round = Instance() != nullptr ? Instance()->FindRunningRound(inPlayerId) : nullptr;
	if (round == nullptr)
	{
		return;
	}
	round->OnDeath();
	if (TeamStatsHolder* team = Instance()->FindTeam(Instance()->FindPlayer(inPlayerId)->PlayerTeam))
	{
		++team->Deaths;
	}
}

void MatchStatsHolder::AddDamageDone(const std::string& inPlayerId, float inDamage)
{
	if (PlayerRoundStatsHolder* round = FindRunningRound(inPlayerId))
	{
		round->DamageDone += inDamage;
	}
}

// --- Safes ---

void MatchStatsHolder::UpdateStatisticsSafeInteraction(const PlayerIds& inPlayerIds)
{
	// Without duplicates: a drill lists players twice who let go and started again.
	for (const std::string& id : std::set<std::string>(inPlayerIds.begin(), inPlayerIds.end()))
	{
		if (PlayerRoundStatsHolder* round = FindRunningRound(id))
		{
			round->Jamms += round->PlayerSide == Side::SideBlue ? 1 : 0;
			round->SafesStarted += round->PlayerSide == Side::SideRed ? 1 : 0;
		}
	}
}

void MatchStatsHolder::UpdateStatisticsSafes(Side inSide)
{
	if (TeamStatsHolder* team = FindTeamOfSide(inSide))
	{
		team->SafesSaved += inSide == Side::SideBlue ? 1 : 0;
		team->SafesOpened += inSide == Side::SideRed ? 1 : 0;
	}
}

void MatchStatsHolder::UpdateScoreSafes(Side inSide, int inChange, int inSafeIndex)
{
	if (TeamStatsHolder* team = FindTeamOfSide(inSide))
	{
		team->IncreaseSafeScore(inSafeIndex, inChange);
	}
}

void MatchStatsHolder::UpdateStatisticsSafesIndividual(Side inSide, const PlayerIds& inPlayerIds)
{
	for (const std::string& id : inPlayerIds)
	{
		PlayerRoundStatsHolder* round = FindRunningRound(id);
		if (round != nullptr && inSide == Side::SideBlue && round->PlayerSide == Side::SideBlue)
		{
			++round->SafesSaved;
		}
	}
}
