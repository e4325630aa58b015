#pragma once

#include "game/backend/protocol/BackendRecords.h"
#include "service/accounts/PlayerId.h"

#include <string_view>

namespace service
{

class Account;
struct World;

// Counted from 0; -1 for whoever is not on it.
int PlaceOf(const World& inWorld, std::string_view inStatistic, int inVersion, PlayerId inPlayer);
// What everybody may know of a player. Where he plays is one question more to the database.
PlayerProfile Profile(Account& inAccount, bool inHasPlace = true);

} // namespace service
