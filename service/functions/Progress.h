#pragma once

#include "service/accounts/Account.h"

#include <string>

namespace service
{

// Closes the season that the player last played in, once it is over.
void CatchUpWithSeason(const World& inWorld, Account& inAccount);

// A character comes with all that it cannot do without, and with a build. What the player has already stays as it is.
void GiveCharacter(const World& inWorld, Account& inAccount, const std::string& inCharacter);

// An account keeps what was right when the host last changed the content: without this its player could store no build,
// and would bring a weapon into matches that is barred from them.
void BringIntoLine(const World& inWorld, Account& inAccount);

} // namespace service
