#pragma once

#include "game/defs/items/Rarity.h"

#include <cstdint>

// What things cost. The screens show these prices, and the backend takes them.
namespace Prices
{

// Cash for so many cards of an item.
int DailyOffer(Rarity inRarity, int inAmount);
// Gold that stands for cash that the player lacks.
int InstantGoldForCash(std::int64_t inCash);
// Gold that opens a safe before its drilling is over; 0 in the last minute.
int OpenNow(std::int64_t inMillisecondsLeft);
// Gold for a safe of the shop, by the buyer's rank.
int ShopSafe(int inStart, int inExtra, int inRankId);

} // namespace Prices
