#pragma once

#include "service/accounts/Account.h"

#include <string>
#include <vector>

namespace service
{

struct Backend;

std::vector<PlayerId> FriendsOf(const RequestContext& inContext, PlayerId inPlayer);
// Returns the name with which the ID of a player's friend request group begins.
std::string LowName(const Account& inAccount);
// Returns a player's open friend requests and latest party invitation, by key.
Document FriendRequests(Backend& inBackend, const RequestContext& inContext, PlayerId inPlayer);

} // namespace service
