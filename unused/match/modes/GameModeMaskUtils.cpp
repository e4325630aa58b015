/*
 * Derives a delay in whole seconds from the state of the current game mode, with a fixed two
 * seconds when there is no mode or its state has no case.
 */
#include "unused/match/modes/GameModeMaskUtils.h"

#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

int GameModeMaskUtils::MaskWaitingTime()
{
	constexpr int SECONDS_IN_A_ROUND = 2;
	const GameModeBase* mode = GameManager::CurrentGameMode();
	if (mode == nullptr)
	{
		return SECONDS_IN_A_ROUND;
	}
	switch (mode->GameState())
	{
	case GameModeBase::GameModeState::WaitingForRound:
	case GameModeBase::GameModeState::WaitingForRoundTwo:
		return mode->SecondsLeft();
	case GameModeBase::GameModeState::Unknown:
	case GameModeBase::GameModeState::Init:
		return mode->SecondsAtStartRoundOne();
	default:
		return SECONDS_IN_A_ROUND;
	}
}
