#pragma once

#include <string>

// Formats a number for the player's language, with digit groups: "1,500.0", in Russian "1 500,0".
std::string FormatNumber(double inValue, int inDecimals);
// Without digit groups, and with as few decimals as possible: "2.5", "3".
std::string FormatShortNumber(double inValue, int inMaxDecimals);
