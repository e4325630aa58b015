#pragma once

#include "engine/net/NetBehaviour.h"
#include "game/net/schema/SchemaNames.h"

// The state of the match and the round's scores. The server writes its game mode's, clients hand them to their own.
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

// The clock of the match.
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

// How the fight stands. The server counts who takes part in it; clients only hear of the numbers, and so know when it
// begins and when it is over. It has no state of its own kind: three numbers are all that it needs.
class NetBattleState final : public engine::NetBehaviourOf<IB_GameState>
{
public:
	void Attached() override;
	void Detached() override;
	void SimulateOwner() override;

private:
	void CountsChanged();
};
