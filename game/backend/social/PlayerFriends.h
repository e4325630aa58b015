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
	bool HasPendingSizeChange = false; // for lists

	// Below 0 when this one comes first: friends who are online, then by name. None comes before everybody.
	int CompareTo(const FriendItemInfo* inOther) const;
	// As a list shows them.
	bool operator==(const FriendItemInfo& inOther) const;
};

struct FriendRequestInfo
{
	std::string PlayerName;
	std::string PlayFabId;

	int CompareTo(const FriendRequestInfo* inOther) const;
	bool operator==(const FriendRequestInfo& inOther) const { return PlayerName == inOther.PlayerName; }
};

// A friend wants to play.
struct InvitationRequest
{
	std::string GameId; // the party's id
	int Time = 0;       // when it was sent, as ServerTime's number
	std::string UserName;

	void Members(JsonMembers& ioMembers);
};

// The player's friends: what of `PfPlayerData` has to do with them. Removals are shown at once; the next refresh brings
// what the backend has.
class PlayerFriends
{
public:
	// A new invitation, told once.
	static inline engine::Event<const InvitationRequest&> OnInvitation;

	// Friends see the player online for a while after each.
	static void SendIsConnected();
	static void GetOnlineFriends(bool inIsSendingBroadcast);
	// Who is online is asked as well when something changed, or when it is forced.
	static void GetFriendsList(bool inIsForced);

	// `SearchFriendResult` tells what came of it.
	static void SendFriendRequest(const std::string& inUserName);
	static void GetFriendRequests();
	static void AcceptFriendRequest(const FriendRequestInfo& inFriend);
	static void CancelFriendRequest(const FriendRequestInfo& inFriend);
	static void RemoveFriendFromList(const FriendItemInfo& inFriend);

	static void SendPlayInvitation(const std::string& inFriendName, const std::string& inGameId);
	static void ProcessInvitationRequest(const InvitationRequest& inRequest);
};
