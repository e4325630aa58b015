#pragma once

#include "game/menus/social/RecyclingRows.h"
#include "game/menus/social/UiFriendItem.h"

class UiFriendsList final : public RecyclingRows<FriendItemInfo, UiFriendItem>
{
public:
	// Whether it shows them already, in whatever order.
	bool IsEqual(const std::vector<FriendItemInfo>& inItems) const;
};

class UiFriendsRequestList final : public RecyclingRows<FriendRequestInfo, UiFriendRequestItem>
{
};
