#include "game/match/modes/GameManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GameMode.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/modes/GameModeBase.h"

using GameDefs::GameMode;

namespace
{

const engine::Registration<GameManager> GAME_MANAGER_REGISTRATION("GameManager");

} // namespace

void GameManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_GameModeBase", &GameManager::m_GameModeBase);
	outType.Field("m_GameModeCasual", &GameManager::m_GameModeCasual);
	outType.Field("m_GameModeTutorial", &GameManager::m_GameModeTutorial);
	outType.Field("m_BaseGameModeAIManager", &GameManager::m_BaseGameModeAIManager);
	outType.Field("m_TutorialGameModeAIManager", &GameManager::m_TutorialGameModeAIManager);
	outType.Field("m_HordeGameModeAIManager", &GameManager::m_HordeGameModeAIManager);
}

void GameManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	SwitchGameModeOn();
	SwitchAIManagerOn();
}

void GameManager::SwitchGameModeOn()
{
	m_GameMode = GameMode::IsTutorial() ? m_GameModeTutorial : GameMode::IsCasual() ? m_GameModeCasual : m_GameModeBase;
	if (!m_GameMode)
	{
		engine::Log::Error("FATAL ERROR: No Game mode!");
		return;
	}
	m_GameMode->Holder().SetActive(true);
	Messenger<>::Broadcast(Messages::GameManagerInit);
}

void GameManager::SwitchAIManagerOn()
{
	m_GameModeAIManager = GameMode::IsTutorial() ? m_TutorialGameModeAIManager : m_BaseGameModeAIManager;
	if (GameMode::ModeType() == GameMode::GameModeType::Horde)
	{
		m_GameModeAIManager = m_HordeGameModeAIManager;
	}
	if (!m_GameModeAIManager)
	{
		engine::Log::Information("FATAL ERROR: failed to initialize GameModeAIManager!!!");
		return;
	}
	m_GameModeAIManager->Holder().SetActive(true);
}

void GameManager::SetGameMessage(std::string inMessage)
{
	m_GameMessage = std::move(inMessage);
	OnGameMessageChanged(m_GameMessage);
}

bool GameManager::IsGameRunning()
{
	const GameModeBase* mode = CurrentGameMode();
	return mode != nullptr && mode->IsRound();
}
