#include "game/server/lobby/LobbyState.h"

#include "engine/core/Application.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/player/PlayFabDataLoader.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/core/scene/AppPauseWatcher.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/text/TextBase.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/GameMode.h"
#include "game/fx/audio/MusicManager.h"
#include "game/match/bots/BotIdentities.h"
#include "game/match/modes/GameModeRules.h"
#include "game/menus/lobby/LobbyGUIUpdater.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shell/MenuLoadingManager.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/builds/BotDataHolder.h"
#include "game/server/host/ServerSettingsData.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/server/lobby/LobbyRegistration.h"
#include "game/server/lobby/NetClientOperations.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <algorithm>

using engine::Log;
using engine::Time;
using GameDefs::GameMode;
using MultiplayerDefs::Side;

namespace
{

const engine::Registration<LobbyState> LOBBY_STATE_REGISTRATION("LobbyState");

constexpr int PLACES = 8;
constexpr int MAX_DATA_VERSION = 15;
constexpr double TUTORIAL_WAIT = 5.0;
constexpr double LEVEL_DEADLINE = 5.0;

constexpr float MUSIC_STOP_THRESHOLD = 2.0f;
// Shorter pauses are only measuring errors. After a real pause, however short, the app restarts, because the last match
// has gone on without this player.
constexpr std::int64_t NO_PAUSE = 30; // milliseconds

// Writes only changed texts: replication treats every new text object as a change.
void SetText(BO_LobbyObject& outPlace, engine::SharedText (BO_LobbyObject::*inGet)() const,
             void (BO_LobbyObject::*inSet)(const engine::SharedText&), const std::string& inText)
{
	if ((outPlace.*inGet)().Text() != inText)
	{
		(outPlace.*inSet)(inText);
	}
}

} // namespace

void LobbyState::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AudioTemplate", &LobbyState::m_AudioTemplate);
}

double LobbyState::Lifetime()
{
	return (s_End != 0.0 ? s_End : Time::Now()) - s_Beg;
}

void LobbyState::HandleCreated()
{
	s_Beg = Time::Now();
	s_End = 0.0;
	if (NetworkingUtilities::IsServer())
	{
		ServerStart();
	}
	// If the server has disconnected this client while the lobby was loading, the reason must stay on the screen.
	else if (engine::Network::IsConnected())
	{
		ClientStart();
	}
}

void LobbyState::HandleDestroyed()
{
	s_DoNotStartAgain = true;
	s_End = Time::Now();
}

void LobbyState::Attached()
{
	if (Entity().IsOwner())
	{
		// After its match a server only brings its players here. Their next match is on another server.
		if (!s_DoNotStartAgain)
		{
			StartTask(WaitForPlayers());
		}
		return;
	}
	State()->AddCallback("DataVersion", this, &LobbyState::OnDataChanged);
	StartTask(ShowLobby());
	StartTask(ActivateCamera());
}

// If the loading screen activated its camera while fading out, it would stay half visible in front of the lobby.
engine::Task LobbyState::ActivateCamera()
{
	engine::Until isGone([] { return !LoadingScreen::IsShown(); });
	co_await isGone;
	LoadingScreen::ActivateCamera();
}

// The lobby's players and remaining time arrive shortly after the lobby itself.
engine::Task LobbyState::ShowLobby()
{
	constexpr double PATIENCE = 1.0;
	engine::Until isKnown([this, end = Time::Now() + PATIENCE] {
		return Time::Now() > end || State() == nullptr || State()->RemainingTime() > 0.0f;
	});
	co_await isKnown;
	if (State() != nullptr) // nullptr after a disconnect
	{
		LobbyGUIUpdater::ShowLobbyGUI();
	}
}

void LobbyState::Detached()
{
	State()->RemoveAllCallbacks();
}

// --- On the server: waiting for players ---

void LobbyState::ServerStart()
{
	if (s_DoNotStartAgain)
	{
		StartTask(QuitSoon());
	}
	else if (!PlayFabDataLoader::IsDataLoaded())
	{
		engine::Scenes::Load("DedicatedServerPFSync", engine::SceneLoad::Additive);
	}
}

engine::Task LobbyState::QuitSoon()
{
	// Waits until the results of the last match are stored. Otherwise they would be lost.
	engine::Until isReported([] { return !PlayFabServerPlayerData::HasPendingReports(); });
	co_await isReported;
	LobbyRegistration::Leave();
	co_await engine::Seconds(5.0);
	Log::Information("DoNotStartAgain set, Application.Quit() called.");
	engine::Application::Quit();
}

engine::Task LobbyState::WaitForPlayers()
{
	do
	{
		Log::Information("Waiting for first client");
		while (ClientManager::ClientsCount() == 0)
		{
			co_await engine::NextFrame();
		}
		co_await WaitForOtherPlayers();
		m_RemainingTime = 0.0f;
		if (ClientManager::ClientsCount() == 0 && LobbyRegistration::IsUsed())
		{
			// Matchmaking sends no more players.
			Log::Warning("No Clients connected - terminating server");
			engine::Application::Quit();
			co_return;
		}
	} while (ClientManager::ClientsCount() == 0); // waits again if all players have left
	LobbyRegistration::Close();
	Log::Information("The lobby's waiting time is over, bots take " +
	                 std::to_string(std::max(PLACES - ClientManager::ClientsCount(), 0)) + " slots");
	co_await LoadLevel();
}

engine::Task LobbyState::WaitForOtherPlayers()
{
	Log::Information("Waiting for other clients");
	const double end = Time::Now() + (GameMode::IsTutorial() ? TUTORIAL_WAIT : s_TimeoutTime);
	while (IsEnabled() && Time::Now() <= end && !IsEverythingReady(ClientManager::ClientsCount()))
	{
		m_RemainingTime = static_cast<float>(end - Time::Now());
		if (m_RemainingTime < LobbyRegistration::SECONDS_CLOSED_BEFORE_END)
		{
			LobbyRegistration::Close();
		}
		co_await engine::NextFrame();
	}
}

bool LobbyState::IsEverythingReady(int inClientCount) const
{
	const int all = GameMode::IsTutorial() ? 1 : ClientManager::MaxPlayerCount;
	return inClientCount == all && m_ClientsReady && PlayFabDataLoader::IsDataLoaded() &&
	       ClientManager::GamemodeAndMapSet() && ClientManager::Instance()->RedeemedClientCount == inClientCount;
}

engine::Task LobbyState::LoadLevel()
{
	Log::Information("Loading level... (timeout 5s)");
	const double deadline = Time::Now() + LEVEL_DEADLINE;
	while (GameMode::LevelToLoad().empty() && Time::Now() <= deadline)
	{
		co_await engine::NextFrame();
	}
	std::string level = GameMode::LevelToLoad();
	Log::Information("Loading level (timeout 5s): " + level);
	if (level.empty() || !engine::Scenes::HasFile(level))
	{
		Log::Warning("Level '" + level + "' not found, loading " + DefaultLevel);
		GameMode::SetLevelToLoad(DefaultLevel);
		level = DefaultLevel;
	}
	s_HasChosenLevel = true;
	engine::Network::LoadScene(level);
}

// --- On the server: replicating the lobby ---

void LobbyState::SimulateOwner()
{
	IBL_LobbyState& state = *State();
	state.SetRemainingTime(m_RemainingTime);
	state.SetDataVersion((state.DataVersion() + 1) % MAX_DATA_VERSION);
	GatherData();
	state.SetMapNameIndex(ClientManager::GamemodeAndMapSet() ? GameMode::MapNameIndex() : -1);
	m_ClientsReady = true;
}

void LobbyState::GatherData()
{
	const std::vector<ClientHolder*> clients = ClientManager::Clients();
	const int count = std::min(static_cast<int>(clients.size()), PLACES);
	if (count == 0)
	{
		return;
	}
	int blue = ClientManager::CountClients(Side::SideBlue);
	int red = ClientManager::CountClients(Side::SideRed);
	int rankSum = 0;
	for (int i = 0; i < count; ++i)
	{
		const ClientHolder& client = *clients[static_cast<std::size_t>(i)];
		BO_LobbyObject& place = State()->Players()[i];
		const Side side = client.m_PlayerData != nullptr
		                      ? client.m_PlayerData->ActualSide
		                      : GameModeRules::GetSideForNewPlayer(blue, red, client.m_MatchmakingSide);
		SetText(place, &BO_LobbyObject::PlayFabID, &BO_LobbyObject::SetPlayFabID, client.m_PlayFabID);
		SetText(place, &BO_LobbyObject::Name, &BO_LobbyObject::SetName, client.m_PlayerName);
		place.SetIconID(client.m_PlayerIconID);
		place.SetState(static_cast<int>(LobbyStates::Authorized));
		place.SetSide(static_cast<int>(side));
		place.SetRankID(client.m_RankId);
		place.SetEliteRankPosition(client.m_EliteRankPosition);
		place.SetIsBot(false);
		rankSum += client.m_RankId;
	}
	BotDataHolder::UpdateInstance();
	FillWithBots(count, blue, red, rankSum / count);
	LogPlaces(count);
}

void LobbyState::FillWithBots(int inFirstPlace, int inBlueCount, int inRedCount, int inAverageRank)
{
	const int lowestRank = std::max(inAverageRank - 4, 0);
	const int endOfRanks = std::min(inAverageRank + 4, 18);
	// Uses the same random seed each time. Otherwise the cards would flicker.
	engine::RandomSource random(static_cast<std::uint32_t>(BotDataHolder::RandomSeed()));
	for (int i = inFirstPlace; i < PLACES; ++i)
	{
		BO_LobbyObject& place = State()->Players()[i];
		if (inRedCount < GameModeRules::SlotsPerSide)
		{
			FillBotInfo(place, inRedCount++, Side::SideRed);
			continue;
		}
		if (inBlueCount < GameModeRules::SlotsPerSide)
		{
			FillBotInfo(place, inBlueCount++, Side::SideBlue);
		}
		place.SetRankID(random.Range(lowestRank, endOfRanks));
		place.SetEliteRankPosition(random.Range(1, 33));
	}
}

void LobbyState::FillBotInfo(BO_LobbyObject& outPlace, int inCountOfSide, Side inSide)
{
	const auto index =
	    static_cast<std::size_t>(BotIdentities::GetSideIndex(inCountOfSide, inSide, GameMode::IsSidesSwitched()));
	const std::vector<std::string>& names = BotDataHolder::NameList();
	SetText(outPlace, &BO_LobbyObject::PlayFabID, &BO_LobbyObject::SetPlayFabID, {});
	SetText(outPlace, &BO_LobbyObject::Name, &BO_LobbyObject::SetName, index < names.size() ? names[index] : "Bot");
	outPlace.SetIconID(BotDataHolder::IconIDList()[index]);
	outPlace.SetState(static_cast<int>(LobbyStates::Authorized));
	outPlace.SetSide(static_cast<int>(inSide));
	outPlace.SetRankID(0);
	outPlace.SetIsBot(true);
}

void LobbyState::LogPlaces(int inPlayerCount)
{
	std::string players;
	std::string bots;
	for (int i = 0; i < PLACES; ++i)
	{
		const BO_LobbyObject& place = State()->Players()[i];
		const auto side = static_cast<Side>(place.Side());
		(i < inPlayerCount ? players : bots) +=
		    " " + place.Name().Text() + " (" + std::string(MultiplayerDefs::GetFaction(side)) + ")";
	}
	if (players != m_PlayersInLog)
	{
		m_PlayersInLog = players;
		Log::Information("Lobby: " + std::to_string(inPlayerCount) + " of 8 slots taken:" + players +
		                 (bots.empty() ? "" : "; bots:" + bots));
	}
}

// --- On a client ---

void LobbyState::ClientStart()
{
	PfBridge::HideNotification();
	if (LobbyManager::Instance() != nullptr)
	{
		m_LobbyGUIUpdater = LobbyManager::Instance()->LobbyGuiUpdater();
	}
	if (m_LobbyGUIUpdater)
	{
		return;
	}
	// Without the lobby screen, this is the lobby of a rematch: the client comes directly from a match.
	if (AppPauseWatcher::PassedTime > NO_PAUSE)
	{
		AppPauseWatcher::PassedTime = 0;
		if (LoadingScreen* screen = LoadingScreen::Instance())
		{
			screen->SceneLoadLocalDone(NetScenes::SecondLoading);
		}
		MainMenuManager::RestarApp();
		return;
	}
	MenuLoadingManager::LoadLevelIfNotLoaded(NetScenes::LobbyGUI, true);
	if (m_AudioTemplate)
	{
		m_AudioTemplate.Instantiate();
	}
	MusicManager::StopAmbientMusic();
	StartTask(JoinRematch());
}

engine::Task LobbyState::JoinRematch()
{
	// The old server is about to exit. Clients that load slowly would take that for a lost connection.
	co_await NetClientOperations::Shutdown();
	// Keep the loading screen visible: the lobby's scene is empty, and hides it before there is anything to see.
	const auto cover = [] {
		if (LoadingScreen* screen = LoadingScreen::Instance())
		{
			screen->Show(true);
		}
	};
	while (LobbyManager::Instance() == nullptr)
	{
		cover();
		co_await engine::NextFrame();
	}
	LobbyManager& lobby = *LobbyManager::Instance();
	m_LobbyGUIUpdater = lobby.LobbyGuiUpdater();
	lobby.StartShowingHints();
	engine::UiManager::Show("Lobby");
	lobby.HandleConnectToServerRematch();

	while (!MusicManager::IsReady())
	{
		cover();
		co_await engine::NextFrame();
	}
	MusicManager::ForcePlayBattleMusic(true);
	cover();
	co_await engine::Seconds(1.0);
	if (LoadingScreen* screen = LoadingScreen::Instance())
	{
		screen->SceneLoadLocalDone(NetScenes::SecondLoading);
	}
}

void LobbyState::OnDataChanged()
{
	const IBL_LobbyState& state = *State();
	const float remaining = state.RemainingTime();
	if (remaining > 0.0f && remaining < MUSIC_STOP_THRESHOLD && !m_MusicStopped)
	{
		m_MusicStopped = true;
		StartTask(StopMusic());
	}
	if (m_LobbyGUIUpdater)
	{
		m_LobbyGUIUpdater->UpdateData(state.Players(), UserInfoHolder::CurrentClientPlayFabId, m_VisibleBotsCount);
		ShowNextBot(remaining);
		m_LobbyGUIUpdater->UpdateRemainingTime(remaining);
		const auto map = static_cast<std::size_t>(state.MapNameIndex());
		const auto& maps = ServerSettingsData::MapNames;
		const std::string name(map < maps.size() ? maps[map] : "");
		m_LobbyGUIUpdater->UpdateLevelToLoad(TextLocalization::TextBase::GetRaw(name).value_or(""));
		m_LobbyGUIUpdater->UpdateMapPicture(name);
	}
}

void LobbyState::ShowNextBot(float inRemainingTime)
{
	if (inRemainingTime > 0.0f && inRemainingTime < m_VisibleBotsThreshold && m_VisibleBotsCount < PLACES)
	{
		++m_VisibleBotsCount;
		m_VisibleBotsThreshold *= engine::Random::Range(0.62f, 1.0f);
	}
}

engine::Task LobbyState::StopMusic()
{
	MusicManager::StopBattleMusic();
	// Otherwise the menu's music would play for a moment.
	MusicManager::StopAmbientMusicLazy();
	co_await engine::Seconds(1.0);
	MusicManager::DestroyMusicManager();
}
