#pragma once

#include <string>

// Returns the English name of a country by its two-letter code, or an empty string for unknown codes.
std::string CountryName(const std::string& inTwoLetters);
