#pragma once

#include <string>
#include <string_view>

// SHA-256 hashes and random secrets as hexadecimal text.
namespace Hashing
{

// Returns 64 upper-case digits.
std::string Sha256(std::string_view inText);
// Cryptographically secure; two digits per byte.
std::string RandomBytes(int inCount);

} // namespace Hashing
