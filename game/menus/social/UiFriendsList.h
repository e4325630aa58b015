#pragma once

#include "game/menus/social/UiFriendItem.h"
#include "game/menus/social/VirtualizedRows.h"

class UiFriendsList final : public VirtualizedRows<FriendItemInfo, UiFriendItem>
{
public:
	// Whether it shows them already, in whatever order.
	bool IsEqual(const std::vector<FriendItemInfo>& inItems) const;
};

class UiFriendsRequestList final : public VirtualizedRows<FriendRequestInfo, UiFriendRequestItem>
{
};
