#pragma once

#include "engine/core/Event.h"

#include <cstdint>
#include <string>
#include <vector>

class JsonMembers;

struct FriendItemInfo
{
	std::string PlayerName;
	int AvatarIndex = 0;
	std::string PlayFabId;
	bool IsOnline = false;
	int RankId = 0;
	bool HasPendingSizeChange = false; // unused

	// Negative if this one comes first: friends who are online, then by name. nullptr sorts first.
	int CompareTo(const FriendItemInfo* inOther) const;
	// Compares what lists show.
	bool operator==(const FriendItemInfo& inOther) const;
};

struct FriendRequestInfo
{
	std::string PlayerName;
	std::string PlayFabId;

	int CompareTo(const FriendRequestInfo* inOther) const;
	bool operator==(const FriendRequestInfo& inOther) const { return PlayerName == inOther.PlayerName; }
};

// A friend's invitation to their party.
struct InvitationRequest
{
	std::string GameId; // the party's id
	int Time = 0;       // when it was sent, as DDHHMMSS
	std::string UserName;

	void Members(JsonMembers& ioMembers);
};

// The player's friends; part of `PfPlayerData`. Removals are shown at once; the next refresh shows what the backend has
// stored.
class PlayerFriends
{
public:
	// Raised once for each new invitation.
	static inline engine::Event<const InvitationRequest&> OnInvitation;

	// Heartbeat: friends see the player as online for a while after each call.
	static void SendIsConnected();
	static void GetOnlineFriends(bool inIsSendingBroadcast);
	// Also requests who is online if the list has changed or inIsForced is set.
	static void GetFriendsList(bool inIsForced);

	// `SearchFriendResult` reports the result.
	static void SendFriendRequest(const std::string& inUserName);
	static void GetFriendRequests();
	static void AcceptFriendRequest(const FriendRequestInfo& inFriend);
	static void CancelFriendRequest(const FriendRequestInfo& inFriend);
	static void RemoveFriendFromList(const FriendItemInfo& inFriend);

	static void SendPlayInvitation(const std::string& inFriendName, const std::string& inGameId);
	static void ProcessInvitationRequest(const InvitationRequest& inRequest);
};
