/*
 * Builds Roman numerals greedily, taking the largest value that still fits.
 */
#include "unused/core/text/StringConversion.h"

#include <utility>

namespace StringConversion
{

std::string ToRomanNumerals(int inNumber)
{
	// Must stay in descending order: 9 has to meet IX before V, or it would become VIIII.
	constexpr std::pair<int, const char*> SYMBOLS[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
	                                                   {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
	                                                   {5, "V"},    {4, "IV"},   {1, "I"}};
	std::string text;
	for (const auto& [value, symbol] : SYMBOLS)
	{
		for (; inNumber >= value; inNumber -= value)
		{
			text += symbol;
		}
	}
	return text;
}

} // namespace StringConversion
