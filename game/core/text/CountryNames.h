#pragma once

#include <string>

// The English name of a country; empty for two letters that stand for none.
std::string CountryName(const std::string& inTwoLetters);
