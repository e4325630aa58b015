/*
 * Writes numbers with `snprintf` and then adapts the text: separators follow the current language,
 * which is read on each call.
 */
#include "game/core/text/NumberText.h"

#include "game/core/text/TextBase.h"

#include <cmath>
#include <cstdio>

namespace
{

bool IsRussian()
{
	return TextLocalization::TextBase::CurrentLanguage() == "Russian";
}

} // namespace

std::string FormatNumber(double inValue, int inDecimals)
{
	const bool isRussian = IsRussian();
	const std::string group = isRussian ? "\u00A0" : ","; // non-breaking space

	char digits[400]; // the largest double has 309 digits
	std::snprintf(digits, sizeof(digits), "%.*f", inDecimals, inValue);
	std::string text = digits;
	const std::size_t point = text.find('.');
	if (point != std::string::npos && isRussian)
	{
		text[point] = ',';
	}
	// Skips a minus sign, so that -100 doesn't become "-,100".
	const std::size_t start = text.find_first_of("0123456789");
	std::size_t place = point != std::string::npos ? point : text.size();
	// Goes from right to left, so insertions don't move the places still to come. In "1234567.5",
	// `place` goes from 7 to 4 and 1, which gives "1,234,567.5".
	while (start != std::string::npos && place > start + 3)
	{
		place -= 3;
		text.insert(place, group);
	}
	return text;
}

std::string FormatShortNumber(double inValue, int inMaxDecimals)
{
	// Rounds halves away from zero.
	const double steps = std::pow(10.0, inMaxDecimals);
	char digits[400];
	std::snprintf(digits, sizeof(digits), "%.*f", inMaxDecimals, std::round(inValue * steps) / steps);
	std::string text = digits;
	// Without decimals, the zeros belong to the number: 100 would become 1.
	if (inMaxDecimals > 0)
	{
		// "2.50" becomes "2.5", while "3.00" becomes "3." and then loses its point, too.
		text.erase(text.find_last_not_of('0') + 1);
		if (text.back() == '.')
		{
			text.pop_back();
		}
	}
	if (const std::size_t point = text.find('.'); point != std::string::npos && IsRussian())
	{
		text[point] = ',';
	}
	return text;
}
