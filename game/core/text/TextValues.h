#pragma once

#include "engine/core/Unicode.h"

#include <string>
#include <string_view>

// Conversion of plain values to and from text in data files, independent of the machine's locale.
namespace DataParsing
{

using engine::Trim;
// ASCII letters only: for names in data, not for text that players read.
std::string ToLower(std::string_view inText);
// Replaces every occurrence. The inserted text is not searched again.
void Replace(std::string& outText, std::string_view inOld, std::string_view inNew);

// At most seven significant digits: "0.5", "1E-05", "NaN", "-Infinity".
std::string FloatToText(float inValue);

// White space around the number and a sign are allowed. Returns false and keeps the value if the text is invalid.
bool ParseInt(std::string_view inText, int& outValue);
// Also accepts a trailing sign, digit group commas, an exponent, and a negative number in parentheses.
bool ParseFloat(std::string_view inText, float& outValue);

} // namespace DataParsing
