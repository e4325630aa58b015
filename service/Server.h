#pragma once

#include <functional>
#include <string>

namespace service
{

struct ServerSettings
{
	std::string DataFolder; // of the game
	std::string Folder;     // of the accounts
	std::string Changes;    // folder with the host's own prices, rules and news; may be empty
	int Port = 0;
	std::string CertificateFile; // if empty, only this machine is served
	std::string KeyFile;
	std::string MatchmakingKey;
	std::string TitleKey;
	double AheadSeconds = 0.0;
};

constexpr std::size_t MIN_SERVER_KEY_LENGTH = 16;

// Runs the backend until inIsOver returns true. Calls inTellPort once the port is open. Throws if it can't start.
void RunBackend(const ServerSettings& inSettings, const std::function<bool()>& inIsOver,
                const std::function<void(int)>& inTellPort);

void BackUpBackend(const std::string& inFolder, const std::string& inCopy);

} // namespace service
