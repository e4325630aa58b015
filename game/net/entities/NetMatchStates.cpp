#include "game/net/entities/NetMatchStates.h"

#include "engine/core/ComponentType.h"
#include "engine/net/NetEntity.h"
#include "game/match/GameManager.h"
#include "game/match/GameModeBase.h"
#include "game/net/schema/WorldStates.h"

namespace
{

const engine::Registration<NetGameState> STATE_REGISTRATION("NetGameState");
const engine::Registration<NetTimeManagerState> TIME_REGISTRATION("NetTimeManagerState");

GameModeBase* GameMode()
{
	return GameManager::Instance() != nullptr ? GameManager::Instance()->GameMode() : nullptr;
}

} // namespace

void NetGameState::Attached()
{
	if (!Entity().IsOwner())
	{
		State()->AddCallback("GameState", this, &NetGameState::GameStateChanged);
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
	if (const GameModeBase* mode = GameMode())
	{
		State()->SetGameState(static_cast<int>(mode->GameState()));
	}
}

void NetGameState::GameStateChanged()
{
	if (GameModeBase* mode = GameMode())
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
	if (const GameModeBase* mode = GameMode())
	{
		State()->SetTime(mode->SecondsLeft());
		State()->SetIsExtraTime(mode->IsExtraTime());
	}
}

void NetTimeManagerState::TimeChanged()
{
	if (GameModeBase* mode = GameMode())
	{
		mode->SetSecondsLeft(State()->Time());
	}
}

void NetTimeManagerState::IsExtraTimeChanged()
{
	if (GameModeBase* mode = GameMode())
	{
		mode->SetIsExtraTime(State()->IsExtraTime());
	}
}
