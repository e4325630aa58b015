#include "game/menus/startup/GameController.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/LoadReport.h"
#include "game/backend/services/Metrics.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/GameMode.h"
#include "game/fx/audio/MusicManager.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shell/MenuLoadingManager.h"
#include "game/menus/startup/LevelLoaderData.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/server/lobby/MenuUnloadingWatcher.h"

using engine::Log;
using GameDefs::GameMode;

namespace
{

const engine::Registration<GameController> GAME_CONTROLLER("GameController");
const engine::Registration<FirstLoading> FIRST_LOADING("FirstLoading");
const engine::Registration<HandleRemoteSettings> HANDLE_REMOTE_SETTINGS("HandleRemoteSettings");

constexpr const char* MAIN_MENU = "NewMainMenu";
constexpr const char* SECOND_LOADING = "SecondLoading";

// In seconds. Loading normally ends much earlier, because requests without a response time out.
constexpr double MAX_LOAD = 60.0;

} // namespace

void GameController::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AudioTemplate", &GameController::m_AudioTemplate);
	outType.Field("RemoteSettingsTemplate", &GameController::RemoteSettingsTemplate);
}

void GameController::HandleEnabled()
{
	if (engine::FindComponent<HandleRemoteSettings>() == nullptr && RemoteSettingsTemplate)
	{
		RemoteSettingsTemplate.Instantiate();
	}
	HandleRemoteSettings::TryRemoteSettings();
	Listen(engine::Scenes::OnLoaded, &GameController::OnLevelFinishedLoading);
	Messenger<std::string>::Listen(this, Messages::PfDataReceived, &GameController::PfDataReceived);
	Messenger<std::string>::Listen(this, Messages::PfDataFailed, &GameController::PfDataFailed);
}

void GameController::HandleStarted()
{
	GameMode::SetIsTutorial(false);
	LoadFullData();
	StartTask(LimitTime());
}

void GameController::LoadFullData()
{
	Log::Information("PLAYFAB LoadFullData began");
	PfGameData::ClearData();
	_dataToLoad = 0;
	_dataFailed = 0;
	constexpr void (*REQUESTS[])() = {
	    [] { PfPlayerData::GetUserAccountInfo(); },   [] { PfGameData::GetTokensCatalog(); },
	    [] { PfGameData::GetWeaponsCatalog(); },      [] { PfGameData::GetArmorsCatalog(); },
	    [] { PfGameData::GetShopCatalog(); },         [] { PfGameData::GetStore("NormalSafes"); },
	    [] { PfGameData::GetStore("GoldShop"); },     [] { PfGameData::GetStore("CashShop"); },
	    [] { PfGameData::GetAbilitiesCatalog(); },    [] { PfGameData::GetLoginData(true); },
	    [] { PfPlayerData::GetLeaderboardAround(); }, [] { PfPlayerData::GetCasualResetTime(); },
	    [] { PfPlayerData::GetFriendsList(false); },  [] { PfPlayerData::GetAppMigrationStatus(); },
	};
	LoadReport::BeginPass();
	for (const auto request : REQUESTS)
	{
		request();
		++_dataToLoad; // responses never arrive during the call
	}
	LoadReport::EndPass();
	Log::Information("PLAYFAB LoadFullData finished");
}

void GameController::PfDataReceived(std::string)
{
	if (LoadReport::IsOfPresentPass())
	{
		Log::Information("PLAYFAB PfDataReceived began");
		--_dataToLoad;
		CheckData();
	}
}

void GameController::PfDataFailed(std::string)
{
	if (LoadReport::IsOfPresentPass())
	{
		++_dataFailed;
		CheckData();
	}
}

void GameController::CheckData()
{
	if (_dataToLoad - _dataFailed > 0)
	{
		return;
	}
	if (_dataFailed > 0)
	{
		Log::Warning("data failed");
		PfBridge::PlayFabErrorForce();
		return;
	}
	Log::Information("All data loaded from Playfab");
	StartTask(StartInitializeItemPrototypes());
}

engine::Task GameController::StartInitializeItemPrototypes()
{
	engine::Until isValid([] { return LevelStats::IsValid(); });
	co_await isValid;
	FinishPfDataReceived();
}

engine::Task GameController::LimitTime()
{
	co_await engine::Seconds(MAX_LOAD);
	if (!m_IsFinished)
	{
		Log::Warning("Loading the game and player data timed out after {} s", MAX_LOAD);
		PfBridge::PlayFabErrorForce();
	}
}

void GameController::FinishPfDataReceived()
{
	PfGameData::Process();
	PfPlayerData::Process();
	Metrics::AllDataloaded();
	IsDataLoaded = true;
	m_IsFinished = true;
	MainMenuManager::ClearAlreadyLoading();
	if (NextGameHandler::StartRandomGameModeFlag)
	{
		m_AudioTemplate.Instantiate();
		MusicManager::StopAmbientMusic();
		NextGameHandler::StartRandomGameModeFlag = false;
		StartNewMatch();
		StartTask(ActivateEventSystem());
	}
	else
	{
		engine::Scenes::Load(MAIN_MENU);
	}
	Log::Information("PLAYFAB PfDataReceived finished");
}

void GameController::StartNewMatch()
{
	Log::Information("MATCH STARTED");
	StartTask(MainMenuManager::StartNewMatchTask());
}

engine::Task GameController::ActivateEventSystem()
{
	engine::Until hasLobby([] { return LobbyManager::Instance() != nullptr; });
	co_await hasLobby;
	LobbyManager* lobby = LobbyManager::Instance();
	lobby->StartTask(lobby->ActivateEventSystemDelayed());
	engine::Scenes::Unload(SECOND_LOADING);
}

void GameController::OnLevelFinishedLoading(const std::string& inScene)
{
	if (inScene.find("FirstLoading") != std::string::npos)
	{
		Metrics::FirstLoadingStarted();
	}
	else if (inScene.find(SECOND_LOADING) != std::string::npos)
	{
		Metrics::SecondLoadingStarted();
	}
}

void FirstLoading::HandleStarted()
{
	GameMode::SetThreadPriority(GameMode::LoadingPriority::High);
	MusicManager::DestroyMusicManager();
	MenuUnloadingWatcher::DeleteAll();
	MenuLoadingManager::LoadLevelIfNotLoaded(LevelLoaderData::NameOf(LevelLoaderData::Levels::LobbyGUI), true);
}
