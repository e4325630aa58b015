#pragma once

#include "service/accounts/Account.h"

#include <string>

namespace service
{

struct Token;

// Returns a JSON array with one build for each character that the player owns.
Document Builds(Account& inAccount);
// Adds a default build with the first weapons that the character can carry, and the default throwable and armour.
void AddBuild(const RequestContext& inContext, Account& inAccount, const Token& inCharacter);
// Repairs builds: replaces items that the player no longer owns, or that the character can't carry any more, and
// removes the builds of characters that the player has lost.
void RepairBuilds(const RequestContext& inContext, Account& inAccount);

} // namespace service
