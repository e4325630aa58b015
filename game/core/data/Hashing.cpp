#include "game/core/data/Hashing.h"

#include <sodium.h>

#include <array>
#include <stdexcept>
#include <vector>

namespace Hashing
{

namespace
{

std::string ToHex(const unsigned char* inBytes, std::size_t inCount, const char* inDigits)
{
	std::string text;
	for (std::size_t i = 0; i < inCount; ++i)
	{
		text += inDigits[inBytes[i] >> 4];
		text += inDigits[inBytes[i] & 15];
	}
	return text;
}

} // namespace

std::string Sha256(std::string_view inText)
{
	std::array<unsigned char, crypto_hash_sha256_BYTES> digest{};
	crypto_hash_sha256(digest.data(), reinterpret_cast<const unsigned char*>(inText.data()), inText.size());
	return ToHex(digest.data(), digest.size(), "0123456789ABCDEF");
}

std::string RandomBytes(int inCount)
{
	if (sodium_init() < 0)
	{
		throw std::runtime_error("The system has no random number generator");
	}
	std::vector<unsigned char> bytes(static_cast<std::size_t>(inCount));
	randombytes_buf(bytes.data(), bytes.size());
	return ToHex(bytes.data(), bytes.size(), "0123456789abcdef");
}

} // namespace Hashing
