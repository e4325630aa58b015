#pragma once

#include "game/menus/social/UiFriendItem.h"
#include "game/menus/social/VirtualizedRows.h"

class UiFriendsList final : public VirtualizedRows<FriendItemInfo, UiFriendItem>
{
public:
	// Whether the list already shows these friends, in any order.
	bool IsEqual(const std::vector<FriendItemInfo>& inItems) const;

	static void Describe(engine::TypeDescription& outType);
};

class UiFriendsRequestList final : public VirtualizedRows<FriendRequestInfo, UiFriendRequestItem>
{
};
