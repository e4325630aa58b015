#pragma once

#include <cstdint>
#include <string>

// Prices, and what is said to those who cannot pay them.
namespace NewMenus::Utils
{

std::string GetStrGoldIcon();
std::string GetStrCashIcon();
// In one colour for those who can pay it, in another for the others.
std::string StrGetGoldInColor(std::int64_t inAmount, bool inAppendIcon = false);
std::string StrGetCashInColor(std::int64_t inAmount, bool inAppendIcon = false);
// The player cannot pay; the message leads to the shop that helps.
void NoGoldPopup();
void NoCashPopup();
void NoGold();
void NoCash();

} // namespace NewMenus::Utils
