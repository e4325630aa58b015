#pragma once

#include "game/defs/items/Rarity.h"

#include <cstdint>

// Prices, as shown by the screens and charged by the backend.
namespace Prices
{

// Cash for that many cards of an item.
int DailyOffer(Rarity inRarity, int inAmount);
// Gold that replaces missing cash.
int InstantGoldForCash(std::int64_t inCash);
// Gold that opens a safe before its drilling is over; 0 in the last minute.
int OpenNow(std::int64_t inMillisecondsLeft);
// Gold for a safe of the shop, by the buyer's rank.
int ShopSafe(int inStart, int inExtra, int inRankId);

} // namespace Prices
