#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace service
{

// Random numbers and hashes that nobody can guess or turn around.
class Secrets
{
public:
	// Must run before all others; throws when the machine gives no randomness.
	static void SetUp();

	// 32 random bytes as text that fits into a header or a path.
	static std::string NewToken();
	static std::uint32_t Random(std::uint32_t inBelow);
	static std::int64_t RandomId(); // above 0

	// 32 bytes. For what is random itself: a guessable password would need more.
	static std::string Hash(std::string_view inSecret);
	// Takes as long for a near miss as for a far one.
	static bool ConstantTimeEquals(std::string_view inOne, std::string_view inOther);
};

} // namespace service
