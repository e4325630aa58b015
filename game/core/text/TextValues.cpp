/*
 * Converts numbers with from_chars and to_chars, which ignore the locale. ParseFloat works in
 * stages: special words, then the sign, then commas and the exponent's plus, and last the digits.
 * The Take helpers shorten the view they are given, so their order matters. Results are written to
 * the caller's variable only after all checks have passed.
 */
#include "game/core/text/TextValues.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <limits>
#include <system_error>

namespace DataParsing
{

namespace
{

constexpr std::string_view DIGITS = "0123456789";

bool TakeFront(std::string_view& outText, char inCharacter)
{
	const bool isThere = !outText.empty() && outText.front() == inCharacter;
	outText.remove_prefix(isThere ? 1 : 0);
	return isThere;
}

bool TakeBack(std::string_view& outText, char inCharacter)
{
	const bool isThere = !outText.empty() && outText.back() == inCharacter;
	outText.remove_suffix(isThere ? 1 : 0);
	return isThere;
}

// Removes a sign or parentheses. Returns whether the number is negative.
bool TakeSign(std::string_view& outText)
{
	// A single "(" fails the test for the closing one, so at least two characters are present and
	// the subtraction can't wrap. "(5)" leaves "5" as negative, while "(-5)" leaves "-5", which
	// ParseFloat then rejects.
	if (!outText.empty() && outText.front() == '(' && outText.back() == ')')
	{
		outText = Trim(outText.substr(1, outText.size() - 2));
		return true;
	}
	if (TakeFront(outText, '+'))
	{
		return false;
	}
	if (TakeFront(outText, '-'))
	{
		return true;
	}
	// A trailing sign may stand apart from the number: "5 -" becomes "5" and negative. After a
	// leading sign nothing is trimmed, so ParseFloat rejects "- 5".
	if (TakeBack(outText, '+'))
	{
		outText = Trim(outText);
		return false;
	}
	const bool isNegative = TakeBack(outText, '-');
	outText = Trim(outText);
	return isNegative;
}

bool ParseWord(std::string_view inText, float& outValue)
{
	// Compares with what FloatToText writes, so both directions keep the same spelling. Case
	// matters: "nan" is no match.
	for (const float value : {std::numeric_limits<float>::quiet_NaN(), HUGE_VALF, -HUGE_VALF})
	{
		if (inText == FloatToText(value))
		{
			outValue = value;
			return true;
		}
	}
	return false;
}

// Removes digit group commas and the exponent's plus, which from_chars does not accept.
std::string WithoutExtras(std::string_view inText)
{
	std::string plain(inText);
	const std::size_t plus = plain.find('+');
	// ParseFloat lets through only text that begins with a digit or a point, so a plus is never at
	// index 0 and has a character before it.
	if (plus != std::string::npos && (plain[plus - 1] == 'e' || plain[plus - 1] == 'E'))
	{
		plain.erase(plus, 1);
	}
	// Commas are removed only before the point or exponent: "1,234.5" becomes "1234.5", but
	// "1.2,3" keeps its comma and fails later. The iterator is taken after the plus is erased,
	// because erasing would invalidate it.
	const auto wholeEnd =
	    plain.begin() + static_cast<std::ptrdiff_t>(std::min(plain.find_first_of(".eE"), plain.size()));
	plain.erase(std::remove(plain.begin(), wholeEnd, ','), wholeEnd);
	return plain;
}

} // namespace

std::string ToLower(std::string_view inText)
{
	std::string text(inText);
	// The letter passes as unsigned char because std::tolower is undefined for negative values
	// other than EOF.
	std::transform(text.begin(), text.end(), text.begin(),
	               [](unsigned char inLetter) { return static_cast<char>(std::tolower(inLetter)); });
	return text;
}

void Replace(std::string& outText, std::string_view inOld, std::string_view inNew)
{
	for (std::size_t place = outText.find(inOld); place != std::string::npos;
	     place = outText.find(inOld, place + inNew.size()))
	{
		outText.replace(place, inOld.size(), inNew);
	}
}

std::string FloatToText(float inValue)
{
	if (std::isnan(inValue))
	{
		return "NaN";
	}
	if (std::isinf(inValue))
	{
		return inValue > 0.0f ? "Infinity" : "-Infinity";
	}
	char text[32];
	// Seven digits hide the float's inexactness: 0.1f is written as "0.1", not "0.10000000149".
	// The longest results have 13 characters, so the buffer suffices.
	const std::to_chars_result end =
	    std::to_chars(text, text + sizeof(text), static_cast<double>(inValue), std::chars_format::general, 7);
	std::string result(text, end.ptr);
	if (const std::size_t exponent = result.find('e'); exponent != std::string::npos)
	{
		result[exponent] = 'E';
	}
	return result;
}

bool ParseInt(std::string_view inText, int& outValue)
{
	std::string_view text = Trim(inText);
	// from_chars accepts a minus but no plus, so the plus is removed here. Without the second test
	// "+-5" would be read as -5.
	if (TakeFront(text, '+') && (text.empty() || text.front() == '-'))
	{
		return false;
	}
	int value = 0;
	const std::from_chars_result end = std::from_chars(text.data(), text.data() + text.size(), value);
	// The error code catches empty and overflowing text; the end pointer catches leftovers, as in
	// "12a".
	if (end.ec != std::errc() || end.ptr != text.data() + text.size())
	{
		return false;
	}
	outValue = value;
	return true;
}

bool ParseFloat(std::string_view inText, float& outValue)
{
	std::string_view text = Trim(inText);
	// Must come before TakeSign, which would take the minus from "-Infinity".
	if (ParseWord(text, outValue))
	{
		return true;
	}
	const bool isNegative = TakeSign(text);
	// The rest must begin with a digit or a point. This excludes words that from_chars accepts, such as "inf".
	if (text.empty() || (DIGITS.find(text.front()) == std::string_view::npos && text.front() != '.'))
	{
		return false;
	}
	const std::string plain = WithoutExtras(text);
	double value = 0.0;
	const std::from_chars_result end = std::from_chars(plain.data(), plain.data() + plain.size(), value);
	// The sign is already gone, so one upper limit is enough. "1E39" fits a double but no float,
	// and is rejected before the cast.
	if (end.ec != std::errc() || end.ptr != plain.data() + plain.size() ||
	    value > static_cast<double>(std::numeric_limits<float>::max()))
	{
		return false;
	}
	outValue = static_cast<float>(isNegative ? -value : value);
	return true;
}

} // namespace DataParsing
