#pragma once

#include <string>

// Data shared by this server and the matchmaking service.
struct NMMServerSettings
{
	static inline std::string HostIp;
	static inline std::string HostPort;
	static inline std::string HostIPv4;
	static inline std::string HostIPv6;
	static inline std::string LobbyId;   // empty if not registered for matchmaking
	static inline std::string SecretKey; // from the environment; never to be logged
	static inline std::string TitleId;
	static inline std::string GameMode;
	static inline std::string Region;
	static inline int MapRepeatIndex = 0;
	static inline std::string Build;
	static inline int IsNextInLine = 0;
};
