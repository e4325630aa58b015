#include "game/match/bots/GameModeAIManager.h"

#include "engine/core/ComponentType.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/server/roster/ClientManager.h"

using MultiplayerDefs::Side;

namespace
{

const engine::Registration<GameModeAIManager> GAME_MODE_AI_MANAGER_REGISTRATION("GameModeAIManager");

} // namespace

GameModeAIManager::GameModeAIManager() = default;
GameModeAIManager::~GameModeAIManager() = default;

void GameModeAIManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	m_SpawningPolicy = std::make_unique<SpawningPolicy>(*this);
}

void GameModeAIManager::HandleStarted()
{
	if (NetworkingUtilities::IsServer())
	{
		StartTask(StartOnServer());
	}
}

engine::Task GameModeAIManager::StartOnServer()
{
	while (ClientManager::Instance() == nullptr || GameManager::CurrentGameMode() == nullptr)
	{
		co_await engine::NextFrame();
	}
	ClientManager::Instance()->OnClientStartCreating.Add(this, &GameModeAIManager::OnClientStartCreating);
	GameManager::CurrentGameMode()->PropertyChanged.Add(this, &GameModeAIManager::GameModePropertyChanged);
}

void GameModeAIManager::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	if (ClientManager* roster = ClientManager::Instance())
	{
		roster->OnClientStartCreating.Remove(this, &GameModeAIManager::OnClientStartCreating);
	}
	if (GameModeBase* mode = GameManager::CurrentGameMode())
	{
		mode->PropertyChanged.Remove(this, &GameModeAIManager::GameModePropertyChanged);
	}
	m_SpawningPolicy->Release();
}

void GameModeAIManager::GameModePropertyChanged(const std::string& inName)
{
	if (inName == "GameState")
	{
		OnGameStateChange();
	}
}

void GameModeAIManager::OnGameStateChange()
{
	// The next match begins as this one did.
	if (GameManager::CurrentGameMode()->GameState() == GameModeBase::GameModeState::End)
	{
		GameDefs::GameMode::SwitchSides();
	}
}

void GameModeAIManager::OnClientStartCreating(ClientHolder& inClient)
{
	if (inClient.m_Rejoined)
	{
		StartTask(m_SpawningPolicy->SpawnClient(inClient.m_PlayerSceneObject));
	}
}

BotHolder* GameModeAIManager::GetBot(const engine::SceneObject* inBody)
{
	if (Instance() != nullptr && inBody != nullptr)
	{
		for (const engine::Ref<BotHolder>& bot : Instance()->m_BotHolders)
		{
			if (bot && bot->m_AICharacterSceneObject == inBody)
			{
				return bot.Get();
			}
		}
	}
	return nullptr;
}

void GameModeAIManager::CleanUpAIs()
{
	m_BotHolders.clear();
}

int GameModeAIManager::GetSideIndex(int inCountOfSide, Side inSide, bool inIsSidesSwitched)
{
	constexpr int PLACES_OF_SIDE = 4;
	if (inCountOfSide > PLACES_OF_SIDE || inSide == Side::NoSide)
	{
		return -1;
	}
	const bool isFirstTeam = (inSide == Side::SideBlue) != inIsSidesSwitched;
	return 2 * inCountOfSide + (isFirstTeam ? 1 : 0);
}
