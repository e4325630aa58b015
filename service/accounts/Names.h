#pragma once

#include "service/accounts/PlayerId.h"

#include <string>
#include <string_view>

namespace service
{

class Account;
struct RequestContext;

// Sets the player's name and returns it. Throws an ApiError if the name isn't allowed.
std::string ChangeName(const RequestContext& inContext, Account& inAccount, std::string_view inName);
// Ignores case. Returns 0 if no player has the name.
PlayerId FindByName(const RequestContext& inContext, std::string_view inName);
// The name that other players see: the ID if the player has no name yet.
std::string ShownName(const Account& inAccount);

} // namespace service
