#pragma once

#include "engine/net/NetBehaviour.h"
#include "game/net/schema/SchemaNames.h"

// Replicates the state of the match and the scores of the round to the clients.
class NetGameState final : public engine::NetBehaviourOf<IB_GameState>
{
public:
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;

private:
	void GameStateChanged();
	void OnScoreChanged();
	void WriteScores();
};

// Replicates the clock of the match.
class NetTimeManagerState final : public engine::NetBehaviourOf<IB_TimeManagerState>
{
public:
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;

private:
	void TimeChanged();
	void IsExtraTimeChanged();
};

// Replicates the numbers of spawners and agents in a battle, from which clients know when it begins and ends. It uses
// the three numbers of IB_GameState instead of a state of its own.
class NetBattleState final : public engine::NetBehaviourOf<IB_GameState>
{
public:
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;

private:
	void CountsChanged();
};
