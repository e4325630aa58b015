#pragma once

#include <string>

// Numbers as the player's language writes them, with their digits in groups: "1,500.0", in Russian "1 500,0".
std::string FormatNumber(double inValue, int inDecimals);
// Without groups, and with no more decimals than it needs: "2.5", "3".
std::string FormatShortNumber(double inValue, int inMostDecimals);
