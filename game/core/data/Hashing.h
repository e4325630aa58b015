#pragma once

#include <string>
#include <string_view>

// Small secrets and fingerprints, as hexadecimal text.
namespace Hashing
{

// 64 digits, in capitals.
std::string Sha256(std::string_view inText);
// Nobody can guess it; two digits a byte.
std::string RandomBytes(int inCount);

} // namespace Hashing
