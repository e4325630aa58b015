#pragma once

#include "service/Json.h"
#include "service/accounts/PlayerId.h"

#include <string_view>

namespace service
{

class Account;
struct World;

// Counted from 0; -1 for whoever is not on it.
int PlaceOf(const World& inWorld, std::string_view inStatistic, int inVersion, PlayerId inPlayer);
// What everybody may know of a player.
Json Profile(Account& inAccount);

} // namespace service
