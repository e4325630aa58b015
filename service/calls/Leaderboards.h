#pragma once

#include "game/backend/protocol/BackendRecords.h"
#include "service/accounts/PlayerId.h"

namespace service
{

class Account;
struct RequestContext;

// Counted from 0; -1 for whoever is not among the elite. All before him are counted, and of any other table that would
// be half of all players.
int ElitePlace(const RequestContext& inContext, int inSeason, PlayerId inPlayer);
// What everybody may know of a player. Where he plays is one question more to the database.
PlayerProfile Profile(Account& inAccount, bool inHasPlace = true);

} // namespace service
