#pragma once

#include "service/accounts/Account.h"

#include <string>
#include <vector>

namespace service
{

// Closes the season that the player last played in, once it is over.
void CatchUpWithSeason(const RequestContext& inContext, Account& inAccount);

// A character comes with all that it cannot do without, and with a build. What the player has already stays as it is.
void GiveCharacter(const RequestContext& inContext, Account& inAccount, const std::string& inCharacter);

// As this player goes along it: first what he owns, then what he lacks, in the order that the host has given it today.
std::vector<std::string> InfamyTrackOf(const RequestContext& inContext, Account& inAccount);

// An account keeps what was right when the host last changed the content: without this its player could store no build,
// and would bring a weapon into matches that is barred from them.
void ReconcileWithContent(const RequestContext& inContext, Account& inAccount);

} // namespace service
