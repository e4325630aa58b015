#pragma once

#include "service/accounts/PlayerId.h"

#include <string>
#include <string_view>

namespace service
{

class Account;
struct RequestContext;

// Gives the player that name. Throws why he cannot have it.
std::string ChangeName(const RequestContext& inContext, Account& inAccount, std::string_view inName);
// 0 when nobody has it, in whatever case.
PlayerId FindByName(const RequestContext& inContext, std::string_view inName);
// What others see: whoever has no name yet goes by his id.
std::string ShownName(const Account& inAccount);

} // namespace service
