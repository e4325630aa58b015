#pragma once

#include "engine/core/Component.h"
#include "game/defs/match/MapNames.h"

#include <cstdint>
#include <string>
#include <vector>

// The server's configuration, from its scene, command line and environment.
class ServerSettingsData final : public engine::Component
{
public:
	static constexpr const auto& MapNames = GameDefs::MAP_NAMES;

	std::string TitleId;
	std::uint64_t GameId = 0;
	std::string GameBuildVersion;
	std::string GameMode;
	std::string LobbyId;
	std::string ServerHostDomain = "localhost";
	std::uint16_t ServerHostPort = 7777;
	std::string ServerHostRegion;
	std::string PlayFabApiEndpoint;
	std::string TitleSecretKey; // from the environment; never to be logged
	std::string CustomData;
	bool IsCustomLogFile = false;
	std::string LogFilePath;
	std::string OutputFilesDirectory;
	std::string BatchMode;
	std::vector<std::string> LogEntries; // not yet written to the log file
	bool CopyLogFiles = false;
	std::string LevelToLoad;
	std::string ServerIPv4;
	std::string ServerIPv6;

	static void Describe(engine::TypeDescription& outType);
};
