#pragma once

// Unused: the maps are `GameDefs::MAP_NAMES`, and the backend's matchmaking connects servers and clients.
struct PlayFabServerConsts
{
	static constexpr const char* TAG_MAP_NAME = "Map name";
	static constexpr const char* SHARED_GROUP_ID = "ServerData";
	static constexpr const char* BUILD_VERSION_FOR_CLIENT = "Test12";
	static constexpr const char* GAME_MODE_FOR_CLIENT = "TEST";
	static constexpr const char* MAP_NAMES[] = {"MeridianBank", "HarborBank"};
};

struct PlayFabServerTags
{
	static constexpr const char* MAP_NAME = "Map name";
};
