#pragma once

#include <string>

namespace StringConversion
{

// 1994 becomes "MCMXCIV". Returns an empty string for 0 and below.
std::string ToRomanNumerals(int inNumber);

} // namespace StringConversion
