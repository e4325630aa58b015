#include "game/menus/shell/MainMenuManager.h"

#include "engine/core/Scene.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GameMode.h"
#include "game/fx/audio/MusicManager.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/lobby/LobbyManager.h"

using engine::UiManager;

void MainMenuManager::RestarApp()
{
	if (!_alreadyLoading)
	{
		_alreadyLoading = true;
		engine::Scenes::Load(NetScenes::Initializer);
	}
}

engine::Task MainMenuManager::StartNewMatchTask()
{
	std::string mode = GameDefs::GameMode::IsCasual() ? "CASUAL_RANDOM" : "Random";
	if (PfPlayerData::EasyQuickMatchesCount < PfGameData::GameSettings.EasyQuickMatchesCount)
	{
		mode = "EasyQuickMatch";
	}
	return StartNewMatchInternal(std::move(mode));
}

engine::Task MainMenuManager::StartNewMatchInternal(std::string inOverrideGameMode)
{
	engine::Until hasLobby([] { return LobbyManager::Instance() != nullptr; });
	co_await hasLobby;
	if (MainMenuManager* menu = Instance())
	{
		menu->StarScreen("None");
	}
	MusicManager::ForcePlayBattleMusic(true);
	LobbyManager::OverrideGameMode = inOverrideGameMode;
	UiManager::Hide("Loading");
	UiManager::Show("Lobby");
	LobbyManager::Instance()->HandleConnectToServer();
}
