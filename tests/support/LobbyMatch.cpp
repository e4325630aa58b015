#include "tests/support/LobbyMatch.h"

#include "apps/scripted/ScriptedClient.h"
#include "apps/scripted/ScriptedHeist.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/net/Network.h"
#include "game/defs/match/GameMode.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/lobby/LobbyState.h"
#include "game/server/roster/NMMJoinHandler.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/GameServer.h"
#include "tests/support/Processes.h"

using engine::Network;

namespace LobbyMatch
{

void StartServer(Board& outBoard, const std::string& inMap, double inSecondsOfLobby)
{
	Settings::SettingsManager::Init();
	LobbyState::SetTimeoutTime(static_cast<float>(inSecondsOfLobby));
	GameServer::StartWithLobby(outBoard);
	NMMJoinHandler::SetUpGameMode("TEST", 0, 0, false);
	GameDefs::GameMode::SetLevelToLoad(inMap);
}

std::unique_ptr<engine::Transport> OpenTransport()
{
	return engine::Transport::Open({}, 1, false);
}

ScriptedClient& Join(const Board& inBoard, const std::string& inName, int inPlace, const std::string& inPortKey,
                     const TransportFactory& inOpenTransport)
{
	Settings::SettingsManager::Init();
	SetUpNetwork();
	// The scene in which players wait. Without it, a client mistakes the lobby for that of a rematch.
	engine::Scenes::Load(NetScenes::LobbyGUI);
	RunFrames(0.2);
	Network::StartWithTransport(inOpenTransport, false);
	RunFramesUntil(&Network::IsRunning, 5.0);
	engine::SceneObject& player = engine::SceneObject::Create("Player");
	player.SurviveSceneLoads();
	auto& client = player.AddComponent<ScriptedClient>();
	client.SetChoice(inPlace / 2);
	player.AddComponent<ScriptedHeist>().SetIsKeen(inPlace < 2);
	client.TakeControls();
	client.Join({engine::EndPoint::LOOPBACK, static_cast<std::uint16_t>(inBoard.ReadNumber(inPortKey)), {}},
	            std::make_shared<NetConnectToken>(GameServer::TokenOf(inName)));
	return client;
}

} // namespace LobbyMatch
