#pragma once

#include <cstdint>
#include <string>

// Prices, and the messages for players who can't pay them.
namespace NewMenus::Utils
{

std::string GetStrGoldIcon();
std::string GetStrCashIcon();
// Coloured by whether the player can pay it.
std::string StrGetGoldInColor(std::int64_t inAmount, bool inAppendIcon = false);
std::string StrGetCashInColor(std::int64_t inAmount, bool inAppendIcon = false);
// The popups say that the player can't pay, and lead to the shop. NoGold and NoCash open the shop directly.
void NoGoldPopup();
void NoCashPopup();
void NoGold();
void NoCash();

} // namespace NewMenus::Utils
