#pragma once

#include "engine/core/Unicode.h"

#include <string>
#include <string_view>

// How plain values stand as text in data files, whatever the machine's language.
namespace DataParsing
{

using engine::Trim;
// Latin letters alone; for names in data, never for what players read.
std::string ToLower(std::string_view inText);
// Every place that holds the old text; what is put in is not searched again.
void Replace(std::string& outText, std::string_view inOld, std::string_view inNew);

// At most seven significant digits: "0.5", "1E-05", "NaN", "-Infinity".
std::string FloatToText(float inValue);

// White space around and a sign are allowed. The value stays as it is when false is returned.
bool ParseInt(std::string_view inText, int& outValue);
// Also takes a trailing sign, group commas, an exponent, and a negative number in parentheses.
bool ParseFloat(std::string_view inText, float& outValue);

} // namespace DataParsing
