#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "apps/heist/Service.h"
#include "apps/heist/Terminal.h"
#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/SystemdNotifier.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/Network.h"
#include "game/backend/matchmaking/NMMServerSettings.h"
#include "game/backend/services/WebBackend.h"
#include "game/defs/match/GameMode.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/NetScenes.h"
#include "game/net/schema/SchemaCatalogue.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/server/builds/BotDataHolder.h"
#include "game/server/builds/ClientInventory.h"
#include "game/server/host/ServerLifetime.h"
#include "game/server/host/ServerSettingsData.h"
#include "game/server/lobby/LobbyRegistration.h"
#include "game/server/lobby/LobbyState.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/NMMJoinHandler.h"
#include "game/settings/options/SettingsManager.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <limits>

namespace
{

void ReadSecrets()
{
	NetConnectToken::SetDeveloperValue(Secret("HEIST_DEVELOPER_HASH"));
	NMMServerSettings::SecretKey = Secret("HEIST_MATCHMAKING_KEY");
	engine::FindComponent<ServerSettingsData>()->TitleSecretKey = Secret("HEIST_TITLE_SECRET_KEY");
}

// Connects to the backend. Its matchmaking then sends players, who choose the mode and map. Returns false without
// --service.
bool JoinService(const Options& inOptions)
{
	WebBackend* backend = UseService(inOptions);
	if (backend == nullptr)
	{
		return false;
	}
	for (const char* option : {"mode", "map", "round", "weapon"})
	{
		if (inOptions.Has(option))
		{
			EndWithUsage(std::string("--") + option + " can't be combined with --service: the players choose it");
		}
	}
	if (inOptions.Has("wait"))
	{
		EndWithUsage("--wait can't be combined with --service: LobbyTimeoutSecs in its title data sets it");
	}
	const std::string key = engine::FindComponent<ServerSettingsData>()->TitleSecretKey;
	if (key.empty() || NMMServerSettings::SecretKey.empty())
	{
		EndWithUsage("--service needs HEIST_MATCHMAKING_KEY and HEIST_TITLE_SECRET_KEY in the environment");
	}
	backend->SetTitleSecretKey(key);
	NMMServerSettings::HostIPv4 = inOptions.Text("address", "127.0.0.1");
	if (!engine::EndPoint::ParseAddress(NMMServerSettings::HostIPv4))
	{
		EndWithUsage("--address takes an IPv4 address such as 127.0.0.1");
	}
	WaitForBackend(inOptions);
	return true;
}

void ChooseMatch(const Options& inOptions)
{
	const std::string mode = inOptions.Text("mode", "TEST");
	if (inOptions.Has("round"))
	{
		NMMJoinHandler::NMMSetGamemodeAndMap(mode, static_cast<int>(inOptions.Number("round", 0.0)), 1);
	}
	else
	{
		NMMJoinHandler::SetUpGameMode(mode, 0, 0, false);
	}
	if (!ClientManager::GamemodeAndMapSet())
	{
		EndWithUsage("--mode: unknown mode '" + mode + "'");
	}
	if (inOptions.Has("map"))
	{
		const std::string map = inOptions.Text("map");
		if (!engine::Scenes::HasFile(map))
		{
			EndWithUsage("--map: unknown map '" + map + "'");
		}
		const std::vector<std::string>& known = NetScenes::AllScenes();
		if (std::find(known.begin(), known.end(), map) == known.end())
		{
			EndWithUsage("Clients can't load '" + map + "': it is missing in game/net/schema/NetScenes.cpp");
		}
		GameDefs::GameMode::SetLevelToLoad(map);
	}
}

} // namespace

int RunDedicatedServer(const Options& inOptions)
{
	inOptions.RejectUnknownOptions({"server", "headless", "port", "mode", "map", "round", "wait", "seed", "speed",
	                                "service", "title", "address", "name", "weapon", "closed", "data"});
	engine::Log::SetProcessName(inOptions.Text("name", "server"));
	engine::Storage::SetFolder(inOptions.Text("data", engine::Storage::Folder()));
	ClientInventory::GunOfAll = inOptions.Gun();
	ServerLifetime::SetClosedFile(inOptions.Text("closed"));
	std::error_code problem;
	ServerLifetime::SetProgram(std::filesystem::read_symlink("/proc/self/exe", problem));
	const bool isWatched = Terminal::IsWatched();
	if (isWatched)
	{
		Terminal::KeepLogIn(engine::Storage::Folder() + "/server-log.txt");
	}
	const auto clock = static_cast<double>(engine::Time::WallClockMilliseconds());
	engine::Random::Seed(static_cast<std::uint64_t>(inOptions.Number("seed", clock, 0.0, 1e15)));
	BotDataHolder::SetServerNumber(engine::Random::Range(0, std::numeric_limits<int>::max()));
	Settings::SettingsManager::Init();
	SetUpNetwork();
	engine::Scenes::Load("DedicatedServer");
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	ReadSecrets();
	if (!JoinService(inOptions))
	{
		ChooseMatch(inOptions);
	}
	LobbyState::SetTimeoutTime(static_cast<float>(inOptions.Number("wait", LobbyState::TimeoutTime())));

	engine::EndPoint local;
	local.Port = static_cast<std::uint16_t>(inOptions.Port());
	// On a machine with several addresses, replies must come from the one that the players use.
	local.Address = engine::EndPoint::ParseAddress(inOptions.Text("address")).value_or(0);
	engine::Network::StartServer(local);
	if (isWatched && !engine::Application::IsQuitting())
	{
		Terminal::Tell("The server is waiting for players on port " + std::to_string(inOptions.Port()));
	}
	engine::SystemdNotifier::ReportReady();
	engine::Frame::RunUntilQuit(engine::Network::STEPS_PER_SECOND, inOptions.Speed());

	LobbyRegistration::CloseAtEnd();
	EndNetwork();
	engine::Scenes::Clear();
	return engine::Application::Status();
}

int PrintNetHash(const Options&)
{
	std::puts(SchemaCatalogue::HashOfBuild().c_str());
	return 0;
}
