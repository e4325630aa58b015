#pragma once

#include <string>

// What this server and the matchmaking service know of each other.
struct NMMServerSettings
{
	static inline std::string HostIp;
	static inline std::string HostPort;
	static inline std::string HostIPv4;
	static inline std::string HostIPv6;
	static inline std::string LobbyId;   // empty for a server that matchmaking does not know
	static inline std::string SecretKey; // from the environment; never to be logged
	static inline std::string TitleId;
	static inline std::string GameMode;
	static inline std::string Region;
	static inline int MapRepeatIndex = 0;
	static inline std::string Build;
	static inline int IsNextInLine = 0;
};
