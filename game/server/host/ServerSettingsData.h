#pragma once

#include "engine/core/Component.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// How this server was set up: its scene, its command line and its environment fill it in.
class ServerSettingsData final : public engine::Component
{
public:
	// The heist maps. Other places name a map by its index here.
	static constexpr std::array<std::string_view, 3> MapNames = {"HarborBank", "MeridianBank", "StripMall"};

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
	std::vector<std::string> LogEntries; // on their way to the log file
	bool CopyLogFiles = false;
	std::string LevelToLoad;
	std::string ServerIPv4;
	std::string ServerIPv6;

	static void Describe(engine::TypeDescription& outType);
};
