#include "game/net/entities/world/NetMatchStates.h"

#include "engine/core/ComponentType.h"
#include "engine/net/NetEntity.h"
#include "game/match/modes/BattleManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/WorldStates.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/records/MatchStatsHolderClient.h"

using MultiplayerDefs::Team;

namespace
{

const engine::Registration<NetGameState> NET_GAME_STATE_REGISTRATION("NetGameState");
const engine::Registration<NetTimeManagerState> NET_TIME_MANAGER_STATE_REGISTRATION("NetTimeManagerState");
const engine::Registration<NetBattleState> NET_BATTLE_STATE_REGISTRATION("NetBattleState");

} // namespace

void NetGameState::Attached()
{
	if (!Entity().IsOwner())
	{
		State()->AddCallback("GameState", this, &NetGameState::GameStateChanged);
		State()->AddCallback("ScoreLeft", this, &NetGameState::OnScoreChanged);
		State()->AddCallback("ScoreRight", this, &NetGameState::OnScoreChanged);
	}
}

void NetGameState::Detached()
{
	if (!Entity().IsOwner())
	{
		State()->RemoveAllCallbacks();
	}
}

void NetGameState::SimulateOwner()
{
	if (const GameModeBase* mode = GameManager::CurrentGameMode())
	{
		State()->SetGameState(static_cast<int>(mode->GameState()));
	}
	WriteScores();
}

// The left score is that of the heisters, whom Team2 plays in odd rounds.
void NetGameState::WriteScores()
{
	const MatchStatsHolder* stats = MatchStatsHolder::Instance();
	const GameRoundStatsHolder* round = stats != nullptr ? stats->GameMatchStats().ActualRoundStats() : nullptr;
	if (round != nullptr)
	{
		const bool isOdd = stats->GameMatchStats().RoundCount() % 2 != 0;
		State()->SetScoreLeft(round->GetTeamStats(isOdd ? Team::Team2 : Team::Team1)->ScoreTotal());
		State()->SetScoreRight(round->GetTeamStats(isOdd ? Team::Team1 : Team::Team2)->ScoreTotal());
	}
}

void NetGameState::OnScoreChanged()
{
	if (MatchStatsHolderClient* stats = MatchStatsHolderClient::Instance())
	{
		stats->SetHeistersTeam(State()->ScoreLeft());
		stats->SetCopsTeam(State()->ScoreRight());
		stats->SetDirty();
	}
}

void NetGameState::GameStateChanged()
{
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		mode->SetGameState(static_cast<GameModeBase::GameModeState>(State()->GameState()));
	}
}

void NetTimeManagerState::Attached()
{
	if (!Entity().IsOwner())
	{
		State()->AddCallback("Time", this, &NetTimeManagerState::TimeChanged);
		State()->AddCallback("IsExtraTime", this, &NetTimeManagerState::IsExtraTimeChanged);
	}
}

void NetTimeManagerState::Detached()
{
	if (!Entity().IsOwner())
	{
		State()->RemoveAllCallbacks();
	}
}

void NetTimeManagerState::SimulateOwner()
{
	if (const GameModeBase* mode = GameManager::CurrentGameMode())
	{
		State()->SetTime(mode->SecondsLeft());
		State()->SetIsExtraTime(mode->IsExtraTime());
	}
}

void NetTimeManagerState::TimeChanged()
{
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		mode->SetSecondsLeft(State()->Time());
	}
}

void NetTimeManagerState::IsExtraTimeChanged()
{
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		mode->SetIsExtraTime(State()->IsExtraTime());
	}
}

void NetBattleState::Attached()
{
	if (!Entity().IsOwner())
	{
		for (const char* number : {"GameState", "ScoreLeft", "ScoreRight"})
		{
			State()->AddCallback(number, this, &NetBattleState::CountsChanged);
		}
		CountsChanged();
	}
}

void NetBattleState::Detached()
{
	if (!Entity().IsOwner())
	{
		State()->RemoveAllCallbacks();
	}
}

void NetBattleState::SimulateOwner()
{
	if (const BattleManager* battle = BattleManager::Instance())
	{
		State()->SetGameState(battle->SpawnersCountInternal());
		State()->SetScoreLeft(battle->AgentsInBattleCountInternal());
		State()->SetScoreRight(battle->AgentsReadyCountInternal());
	}
}

void NetBattleState::CountsChanged()
{
	if (auto* battle = dynamic_cast<BattleManagerMultiplayer*>(BattleManager::Instance()))
	{
		battle->SpawnersCount = State()->GameState();
		battle->AgentsInBattleCount = State()->ScoreLeft();
		battle->AgentsReadyCount = State()->ScoreRight();
	}
}
