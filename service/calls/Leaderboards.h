#pragma once

#include "game/backend/protocol/DataRecords.h"
#include "service/accounts/PlayerId.h"

namespace service
{

class Account;
struct RequestContext;

// Returns the position on the elite leaderboard, counted from 0, or -1 if the player isn't on it. It counts all better
// players, which would be too slow for statistics that every player has.
int ElitePlace(const RequestContext& inContext, int inSeason, PlayerId inPlayer);
// Returns the public profile of a player. inHasPlace adds the country, which takes another query.
PlayerProfile Profile(Account& inAccount, bool inHasPlace = true);

} // namespace service
