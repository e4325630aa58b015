#include "service/Secrets.h"

#include <sodium.h>
#include <stdexcept>

namespace service
{

void Secrets::SetUp()
{
	if (sodium_init() < 0)
	{
		throw std::runtime_error("the system has no random number generator");
	}
}

std::string Secrets::NewToken()
{
	unsigned char bytes[32];
	randombytes_buf(bytes, sizeof(bytes));
	char text[sodium_base64_ENCODED_LEN(sizeof(bytes), sodium_base64_VARIANT_URLSAFE_NO_PADDING)];
	sodium_bin2base64(text, sizeof(text), bytes, sizeof(bytes), sodium_base64_VARIANT_URLSAFE_NO_PADDING);
	return text;
}

std::uint32_t Secrets::Random(std::uint32_t inBelow)
{
	return randombytes_uniform(inBelow);
}

std::int64_t Secrets::RandomId()
{
	std::int64_t id = 0;
	while (id <= 0)
	{
		randombytes_buf(&id, sizeof(id));
		id &= INT64_MAX;
	}
	return id;
}

std::string Secrets::Hash(std::string_view inSecret)
{
	std::string hash(crypto_generichash_BYTES, '\0');
	crypto_generichash(reinterpret_cast<unsigned char*>(hash.data()), hash.size(),
	                   reinterpret_cast<const unsigned char*>(inSecret.data()), inSecret.size(), nullptr, 0);
	return hash;
}

bool Secrets::ConstantTimeEquals(std::string_view inOne, std::string_view inOther)
{
	// Hashing gives both texts the same length.
	const std::string one = Hash(inOne);
	const std::string other = Hash(inOther);
	return sodium_memcmp(one.data(), other.data(), one.size()) == 0;
}

} // namespace service
