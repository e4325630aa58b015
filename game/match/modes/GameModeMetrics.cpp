#include "game/match/modes/GameModeMetrics.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "game/core/data/Guids.h"
#include "game/defs/match/GameMode.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/lobby/LobbyState.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/analytics/ServerMetrics.h"
#include "game/stats/records/MatchStatsHolder.h"

#include <algorithm>

using GameDefs::GameMode;
using GameModeState = GameModeBase::GameModeState;
using MultiplayerDefs::GetFaction;
using MultiplayerDefs::Side;
using MultiplayerDefs::Team;

namespace
{

Guids::Guid g_MatchId{};
Guids::Guid g_RoundId{};

// Result of a round.
struct RoundOutcome
{
	Side Winner = Side::NoSide;
	int Score1 = 0;
	int Score2 = 0;
};

std::string Faction(Side inSide)
{
	return std::string(GetFaction(inSide));
}

std::string ModeName()
{
	return std::string(engine::EnumName(GameMode::ModeType()));
}

const char* WinnerFlag(Side inSide, Side inWinner)
{
	return inWinner != Side::NoSide && inSide == inWinner ? "1" : "0";
}

template <class Visit>
void ForEachPlayer(const Visit& inVisit)
{
	for (ClientHolder* client : ClientManager::Clients())
	{
		if (client->m_Connection && client->m_PlayerData != nullptr)
		{
			inVisit(*client, client->m_Connection.Get(), client->m_PlayerData->ActualSide);
		}
	}
}

// Police are the first team until the sides are swapped.
RoundOutcome GetOutcome(Side inSideOfTeam1)
{
	RoundOutcome outcome;
	if (const MatchStatsHolder* stats = MatchStatsHolder::Instance())
	{
		const Team winner = stats->GetRoundWinner(outcome.Score1, outcome.Score2);
		outcome.Winner = winner == Team::Team1   ? inSideOfTeam1
		                 : winner == Team::Team2 ? MultiplayerDefs::GetOppositeSide(inSideOfTeam1)
		                                         : Side::NoSide;
	}
	return outcome;
}

void SendRoundStart(bool inIsWithLobby)
{
	ForEachPlayer([&](const ClientHolder& inClient, engine::Connection* inConnection, Side inSide) {
		const ClassBuild* build = inClient.m_PlayerData->ActualBuild();
		if (build == nullptr)
		{
			return;
		}
		ServerMetrics::PlayerRoundStart(inConnection, GameModeMetrics::RoundID(), Faction(inSide),
		                                GameModeMetrics::MatchID(), ClientManager::CountClients(inSide),
		                                ClientManager::GetSideIndex(&inClient), *build);
		if (inIsWithLobby)
		{
			ServerMetrics::LobbyEnded(inConnection, ModeName(), "RoundOne", static_cast<float>(LobbyState::Lifetime()));
		}
		// The text is the same in both rounds.
		engine::Log::Information("Round Two: {:.2f}  Actual Side: {}", engine::Time::Now(), engine::EnumName(inSide));
	});
	Metrics::RoundStart(GameModeMetrics::MatchID(), GameModeMetrics::RoundID(), GameMode::LevelToLoad(),
	                    ClientManager::ClientsCount());
}

void SendRoundEnd(const RoundOutcome& inOutcome, Side inSideOfTeam1)
{
	ForEachPlayer([&](const ClientHolder& inClient, engine::Connection* inConnection, Side inSide) {
		ServerMetrics::PlayerRoundEnd(inConnection, GameModeMetrics::RoundID(), Faction(inSide),
		                              GameModeMetrics::MatchID(), ClientManager::CountClients(inSide),
		                              ClientManager::GetSideIndex(&inClient), WinnerFlag(inSide, inOutcome.Winner));
	});
	Metrics::RoundEnd(GameModeMetrics::MatchID(), GameModeMetrics::RoundID(), GameMode::LevelToLoad(),
	                  ClientManager::ClientsCount(), Faction(inOutcome.Winner),
	                  Faction(MultiplayerDefs::GetOppositeSide(inSideOfTeam1)), Faction(inSideOfTeam1),
	                  inOutcome.Score1, inOutcome.Score2);
}

// After a casual match's only round, the sides have already been swapped. inIsByOldSide reports players by the side
// that they played.
void SendMatchEnd(Side inWinner, int inScore, bool inIsByOldSide)
{
	ForEachPlayer([&](const ClientHolder&, engine::Connection* inConnection, Side inSide) {
		const Side side = inIsByOldSide ? MultiplayerDefs::GetOppositeSide(inSide) : inSide;
		ServerMetrics::PlayerMatchEnd(inConnection, Faction(side), GameModeMetrics::MatchID(),
		                              WinnerFlag(side, inWinner));
	});
	Metrics::MatchEnd(GameModeMetrics::MatchID(), ClientManager::ClientsCount(), ModeName(), inScore,
	                  Faction(inWinner));
}

void EndMatch()
{
	if (GameMode::ModeType() == GameMode::GameModeType::Regular)
	{
		SendRoundEnd(GetOutcome(Side::SideRed), Side::SideRed);
		int score = 0;
		const MatchStatsHolder* stats = MatchStatsHolder::Instance();
		const Side winner = stats != nullptr ? stats->GetMatchWinner(score) : Side::NoSide;
		SendMatchEnd(winner, score, false);
	}
	else if (GameMode::IsCasual())
	{
		const RoundOutcome outcome = GetOutcome(Side::SideBlue);
		SendMatchEnd(outcome.Winner, std::max(outcome.Score1, outcome.Score2), true);
	}
}

} // namespace

std::string GameModeMetrics::MatchID()
{
	return Guids::ToText(g_MatchId);
}

std::string GameModeMetrics::RoundID()
{
	return Guids::ToText(g_RoundId);
}

void GameModeMetrics::UpdateMetrics(const GameModeBase& inMode)
{
	switch (inMode.GameState())
	{
	case GameModeState::RoundOne:
		g_MatchId = Guids::Generate();
		g_RoundId = Guids::Generate();
		SendRoundStart(true);
		Metrics::MatchStart(MatchID(), ClientManager::ClientsCount(), ModeName());
		break;
	case GameModeState::Stats:
		SendRoundEnd(GetOutcome(Side::SideBlue), Side::SideBlue);
		break;
	case GameModeState::RoundTwo:
		g_RoundId = Guids::Generate();
		SendRoundStart(false);
		break;
	case GameModeState::End:
		EndMatch();
		break;
	default:
		break;
	}
}
