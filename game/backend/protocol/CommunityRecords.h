#pragma once

#include "game/backend/protocol/BackendRecords.h"

// Records of the backend's API that concern other players: friends, leaderboards, shared groups and matches.

// --- Other players ---

struct PlayerRequest
{
	std::string PlayFabId;

	void Members(JsonMembers& ioMembers);
};

struct ProfileResult
{
	struct PlayerProfile PlayerProfile;

	void Members(JsonMembers& ioMembers);
};

struct FriendInfo
{
	std::string FriendPlayFabId;
	PlayerProfile Profile;

	void Members(JsonMembers& ioMembers);
};

struct FriendsResult
{
	std::vector<FriendInfo> Friends;

	void Members(JsonMembers& ioMembers);
};

struct LeaderboardRequest
{
	std::string StatisticName;
	int StartPosition = 0;
	int MaxResultsCount = 100;  // also the maximum
	std::optional<int> Version; // nullopt: the latest

	void Members(JsonMembers& ioMembers);
};

struct LeaderboardEntry
{
	std::string PlayFabId;
	std::string DisplayName;
	int Position = 0; // from 0
	int StatValue = 0;
	PlayerProfile Profile;

	void Members(JsonMembers& ioMembers);
};

struct LeaderboardResult
{
	std::vector<LeaderboardEntry> Leaderboard;
	int Version = 0;
	std::optional<std::string> NextReset;

	void Members(JsonMembers& ioMembers);
};

struct StatisticRequest
{
	std::string StatisticName;

	void Members(JsonMembers& ioMembers);
};

struct StatisticVersion
{
	std::string StatisticName;
	int Version = 0;

	void Members(JsonMembers& ioMembers);
};

struct StatisticVersionsResult
{
	std::vector<StatisticVersion> StatisticVersions; // latest last

	void Members(JsonMembers& ioMembers);
};

struct SharedGroupRequest
{
	std::string SharedGroupId;
	bool GetMembers = false;

	void Members(JsonMembers& ioMembers);
};

struct SharedGroupResult
{
	OrderedMap<UserDataRecord> Data;
	std::vector<std::string> MemberIds; // "Members" in JSON; only if requested

	void Members(JsonMembers& ioMembers);
};

struct UpdateSharedGroupRequest
{
	std::string SharedGroupId;
	OrderedMap<std::string> Data;

	void Members(JsonMembers& ioMembers);
};

// --- Matches ---

// Selects games that have one of these sets of tags.
struct TagFilter
{
	std::vector<OrderedMap<std::string>> Includes;
	std::vector<OrderedMap<std::string>> Excludes;

	void Members(JsonMembers& ioMembers);
};

struct MatchmakeRequest
{
	std::string LobbyId;
	struct TagFilter TagFilter;

	void Members(JsonMembers& ioMembers);
};

struct MatchmakeResult
{
	std::string LobbyID;
	std::string Ticket;
	std::string ServerIPV4Address;
	std::string ServerIPV6Address;
	std::optional<int> ServerPort;
	std::string Status;

	void Members(JsonMembers& ioMembers);
};

struct CurrentGamesRequest
{
	std::string BuildVersion;
	std::string GameMode;
	std::string Region;
	std::string StatisticName;
	struct TagFilter TagFilter;

	void Members(JsonMembers& ioMembers);
};

struct GameInfo
{
	std::string LobbyID;
	std::string BuildVersion;
	std::string GameMode;
	std::string Region;
	std::string ServerIPV4Address;
	std::string ServerIPV6Address;
	std::optional<int> ServerPort;
	OrderedMap<std::string> Tags;

	void Members(JsonMembers& ioMembers);
};

struct CurrentGamesResult
{
	int GameCount = 0;
	int PlayerCount = 0;
	std::vector<GameInfo> Games;

	void Members(JsonMembers& ioMembers);
};
