#pragma once

#include <string>

namespace StringConversion
{

// 1994 is "MCMXCIV"; nothing for 0 and below.
std::string ToRomanNumerals(int inNumber);

} // namespace StringConversion
