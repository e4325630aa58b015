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
