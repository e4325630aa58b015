#pragma once

#include "service/accounts/Account.h"

#include <string>
#include <vector>

namespace service
{

struct Backend;

std::vector<PlayerId> FriendsOf(const RequestContext& inContext, PlayerId inPlayer);
// The name that a player's own group of friend requests begins with.
std::string LowName(const Account& inAccount);
// His open requests and his latest invitation, by key.
Json FriendRequests(Backend& inBackend, const RequestContext& inContext, PlayerId inPlayer);

} // namespace service
