#pragma once

#include <string>

// Which build this is.
class SvnRevisionLoader
{
public:
	// As the build wrote it down, or "Not Available".
	static const std::string& LoadRevisionFromResource();
};

struct SharedAssembylInfo
{
	static constexpr const char* Version = "104.4.0";
};

// Developers have tools in the menus that nobody else gets to see.
struct BuildKind
{
#ifdef NDEBUG
	static inline bool IsDevelopment = false;
#else
	static inline bool IsDevelopment = true;
#endif
};

// The latest failure, for whoever shows it.
struct LastError
{
	static inline std::string Message;
};

// Names that the backend does not know; nobody asks it for them.
struct PlayFabDedicatedServer
{
	static constexpr const char* GET_MISSION_FUNCTION_NAME = "GetMission";
};
struct PlayFabServerTags
{
	static constexpr const char* MAP_NAME = "Map name";
};
