#pragma once

#include "service/accounts/Account.h"

#include <string>

namespace service
{

struct Token;

// A list: one build for each character that the player owns.
Json Builds(Account& inAccount);
// The first weapons that the character may carry, and what every new build wears.
void AddBuild(const RequestContext& inContext, Account& inAccount, const Token& inCharacter);
// Takes out what the player no longer owns, or the character may no longer carry, and puts in what comes next to it.
void MendBuilds(const RequestContext& inContext, Account& inAccount);

} // namespace service
