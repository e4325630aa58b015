#include "game/match/bots/OtherAIManagers.h"

#include "engine/core/ComponentType.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameManager.h"
#include "game/match/tutorial/GameModeTutorial.h"
#include "game/server/builds/BotDataHolder.h"

using MultiplayerDefs::Side;

namespace
{
const engine::Registration<HordeGameModeAIManager> HORDE_GAME_MODE_AI_MANAGER_REGISTRATION("HordeGameModeAIManager");
const engine::Registration<TutorialGameModeAIManager>
    TUTORIAL_GAME_MODE_AI_MANAGER_REGISTRATION("TutorialGameModeAIManager");
} // namespace

void HordeGameModeAIManager::CreateStandardSetOfBots()
{
	FillSides();
}

int HordeGameModeAIManager::SlotsOf(Side inSide) const
{
	return inSide == Side::SideBlue ? NumberOfBlueBots : GameModeAIManager::SlotsOf(inSide);
}

// --- Tutorial ---

void TutorialGameModeAIManager::OnGameStateChange()
{
	using State = GameModeBase::GameModeState;
	switch (GameManager::CurrentGameMode()->GameState())
	{
	case State::Init:
		BotDataHolder::KeepInstance();
		break;
	case State::WaitingForRound:
		CreateAICharacter(Side::SideBlue);
		break;
	case State::RoundOne:
		OnThinkingChanged(true);
		break;
	case State::WaitingForRoundTwo:
		CleanUpAIs();
		break;
	case State::RoundTwo:
		CreateAICharacter(Side::SideRed);
		OnThinkingChanged(true);
		break;
	// The tutorial never reaches these states.
	case State::Stats:
		StartTask(ResetBrainsOnce());
		GameDefs::GameMode::SwitchSides();
		break;
	case State::End:
		StartTask(ResetBrainsPeriodic());
		GameDefs::GameMode::SwitchSides();
		break;
	default:
		break;
	}
}

engine::Task TutorialGameModeAIManager::CreateAIs()
{
	co_await WaitForPlayers();
	ClearTakeoverFlags();
	BotDataHolder::KeepInstance();
}

std::string TutorialGameModeAIManager::GetRandomName(Side inSide)
{
	return inSide == Side::SideBlue ? "Bot 1" : "Bot 2";
}

void TutorialGameModeAIManager::SpawnAI()
{
	for (BotHolder* bot : GetAllAIs())
	{
		Place(*bot);
		m_Opponent = *bot;
	}
}

void TutorialGameModeAIManager::OnAIDied(BotHolder& outBot, const HitInfo* inHit)
{
	GameModeAIManager::OnAIDied(outBot, inHit);
	// Until it is placed, the bot falls out of the level and dies. Such deaths don't count.
	auto* lesson = dynamic_cast<GameModeTutorial*>(GameManager::CurrentGameMode());
	if (lesson != nullptr && m_Opponent == &outBot)
	{
		lesson->HandleBotDied();
	}
}
