/*
 * Lists the JSON fields of the records for other players, leaderboards, shared groups and matches.
 * As with the other records, each Members function passes its fields with their JSON names to the
 * given JsonMembers object, and nested records such as profiles and tag filters bring their own
 * lists. The quoted names are the format that both sides share.
 */
#include "game/backend/protocol/CommunityRecords.h"

#include "game/core/data/JsonRecord.h"

void PlayerRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("PlayFabId", PlayFabId);
}

void ProfileResult::Members(JsonMembers& ioMembers)
{
	ioMembers("PlayerProfile", PlayerProfile);
}

void FriendInfo::Members(JsonMembers& ioMembers)
{
	ioMembers("FriendPlayFabId", FriendPlayFabId);
	ioMembers("Profile", Profile);
}

void FriendsResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Friends", Friends);
}

// Shared by the three leaderboard operations, so a field added here reaches all of them.
void LeaderboardRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("StatisticName", StatisticName);
	ioMembers("StartPosition", StartPosition);
	ioMembers("MaxResultsCount", MaxResultsCount);
	ioMembers("Version", Version);
}

void LeaderboardEntry::Members(JsonMembers& ioMembers)
{
	ioMembers("PlayFabId", PlayFabId);
	ioMembers("DisplayName", DisplayName);
	ioMembers("Position", Position);
	ioMembers("StatValue", StatValue);
	ioMembers("Profile", Profile);
}

// Version appears in the request too, so a caller can compare the version it asked for with the
// one it got.
void LeaderboardResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Leaderboard", Leaderboard);
	ioMembers("Version", Version);
	ioMembers("NextReset", NextReset);
}

void StatisticRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("StatisticName", StatisticName);
}

void StatisticVersion::Members(JsonMembers& ioMembers)
{
	ioMembers("StatisticName", StatisticName);
	ioMembers("Version", Version);
}

// Each entry repeats its StatisticName, so it can be understood without the request.
void StatisticVersionsResult::Members(JsonMembers& ioMembers)
{
	ioMembers("StatisticVersions", StatisticVersions);
}

void SharedGroupRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("SharedGroupId", SharedGroupId);
	ioMembers("GetMembers", GetMembers);
}

void SharedGroupResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Data", Data);
	// The only name here that differs from its field: the field can't be called Members, because
	// the function already is.
	ioMembers("Members", MemberIds);
}

void UpdateSharedGroupRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("SharedGroupId", SharedGroupId);
	ioMembers("Data", Data);
}

void TagFilter::Members(JsonMembers& ioMembers)
{
	ioMembers("Includes", Includes);
	ioMembers("Excludes", Excludes);
}

void MatchmakeRequest::Members(JsonMembers& ioMembers)
{
	// Spelled "LobbyId" here but "LobbyID" in MatchmakeResult and GameInfo. JSON names are
	// case-sensitive, so keep each spelling as it is.
	ioMembers("LobbyId", LobbyId);
	// Inside this function TagFilter means the field, not the type of the same name.
	ioMembers("TagFilter", TagFilter);
}

void MatchmakeResult::Members(JsonMembers& ioMembers)
{
	ioMembers("LobbyID", LobbyID);
	ioMembers("Ticket", Ticket);
	ioMembers("ServerIPV4Address", ServerIPV4Address);
	ioMembers("ServerIPV6Address", ServerIPV6Address);
	// One port goes with both the IPv4 and the IPv6 address.
	ioMembers("ServerPort", ServerPort);
	ioMembers("Status", Status);
}

void CurrentGamesRequest::Members(JsonMembers& ioMembers)
{
	ioMembers("BuildVersion", BuildVersion);
	ioMembers("GameMode", GameMode);
	ioMembers("Region", Region);
	ioMembers("StatisticName", StatisticName);
	ioMembers("TagFilter", TagFilter);
}

// Names its server with the same address and port fields as MatchmakeResult.
void GameInfo::Members(JsonMembers& ioMembers)
{
	ioMembers("LobbyID", LobbyID);
	ioMembers("BuildVersion", BuildVersion);
	ioMembers("GameMode", GameMode);
	ioMembers("Region", Region);
	ioMembers("ServerIPV4Address", ServerIPV4Address);
	ioMembers("ServerIPV6Address", ServerIPV6Address);
	ioMembers("ServerPort", ServerPort);
	ioMembers("Tags", Tags);
}

void CurrentGamesResult::Members(JsonMembers& ioMembers)
{
	ioMembers("GameCount", GameCount);
	ioMembers("PlayerCount", PlayerCount);
	ioMembers("Games", Games);
}
