#pragma once

#include "service/accounts/Account.h"

#include <string>
#include <vector>

namespace service
{

// Ends the season in which the player has last played, if it is over.
void CatchUpWithSeason(const RequestContext& inContext, Account& inAccount);

// Gives the player a character with its kit and a build. Does not change what the player already has.
void GiveCharacter(const RequestContext& inContext, Account& inAccount, const std::string& inCharacter);

// Returns the infamy track as this player sees it: first the owned items, then the others in the host's current order.
std::vector<std::string> InfamyTrackOf(const RequestContext& inContext, Account& inAccount);

// Updates an account after the host has changed the content. Otherwise the player could not save builds, and would
// bring barred weapons into matches.
void ReconcileWithContent(const RequestContext& inContext, Account& inAccount);

} // namespace service
