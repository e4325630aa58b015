#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace service
{

// Cryptographic random numbers and hashes.
class Secrets
{
public:
	// Call it before all others. Throws if the machine provides no random numbers.
	static void SetUp();

	// Returns 32 random bytes as URL-safe Base64.
	static std::string NewToken();
	static std::uint32_t Random(std::uint32_t inBelow);
	static std::int64_t RandomId(); // above 0

	// Returns a 32-byte hash. Only for random secrets: passwords can be guessed and would need a slow hash.
	static std::string Hash(std::string_view inSecret);
	// Constant-time comparison against timing attacks: the time does not depend on how much of the texts is equal.
	static bool ConstantTimeEquals(std::string_view inOne, std::string_view inOther);
};

} // namespace service
