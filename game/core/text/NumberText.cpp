#include "game/core/text/NumberText.h"

#include "game/core/text/TextBase.h"

#include <cstdio>

std::string GroupedNumberText(double inValue, int inDecimals)
{
	const bool isRussian = TextLocalization::TextBase::CurrentLanguage() == "Russian";
	const std::string group = isRussian ? "\u00A0" : ","; // a space that does not break the line

	char digits[400]; // the largest number has 309 digits
	std::snprintf(digits, sizeof(digits), "%.*f", inDecimals, inValue);
	std::string text = digits;
	const std::size_t point = text.find('.');
	if (point != std::string::npos && isRussian)
	{
		text[point] = ',';
	}
	const std::size_t start = text.find_first_of("0123456789");
	std::size_t place = point != std::string::npos ? point : text.size();
	while (start != std::string::npos && place > start + 3)
	{
		place -= 3;
		text.insert(place, group);
	}
	return text;
}
