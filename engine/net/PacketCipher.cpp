#include "engine/net/PacketCipher.h"

#include <algorithm>

#include <sodium.h>

namespace engine
{

namespace
{

constexpr std::size_t KEY = sizeof(PacketCipher::Key);
static_assert(crypto_kx_PUBLICKEYBYTES == KEY && crypto_kx_SECRETKEYBYTES == KEY && crypto_kx_SESSIONKEYBYTES == KEY &&
              crypto_aead_chacha20poly1305_ietf_KEYBYTES == KEY);

constexpr std::size_t OPEN_PART = PacketCipher::HEADER + 2; // authenticated, but not encrypted
static_assert(OPEN_PART + crypto_aead_chacha20poly1305_ietf_ABYTES == PacketCipher::OVERHEAD);

std::array<std::uint8_t, crypto_aead_chacha20poly1305_ietf_NPUBBYTES> NonceOf(std::uint64_t inNumber)
{
	std::array<std::uint8_t, crypto_aead_chacha20poly1305_ietf_NPUBBYTES> nonce{};
	for (std::size_t i = 0; i < sizeof(inNumber); ++i)
	{
		nonce[i] = static_cast<std::uint8_t>(inNumber >> (8 * i));
	}
	return nonce;
}

} // namespace

void PacketCipher::Seal(std::span<const std::uint8_t> inContents, std::vector<std::uint8_t>& outPacket)
{
	const std::uint64_t number = ++m_Sent;
	outPacket.resize(OVERHEAD + inContents.size());
	outPacket[HEADER] = static_cast<std::uint8_t>(number);
	outPacket[HEADER + 1] = static_cast<std::uint8_t>(number >> 8);
	crypto_aead_chacha20poly1305_ietf_encrypt(outPacket.data() + OPEN_PART, nullptr, inContents.data(),
	                                          inContents.size(), outPacket.data(), OPEN_PART, nullptr,
	                                          NonceOf(number).data(), m_SendKey.data());
}

std::optional<std::vector<std::uint8_t>> PacketCipher::Open(std::span<const std::uint8_t> inPacket)
{
	if (inPacket.size() < OVERHEAD)
	{
		return std::nullopt;
	}
	const std::uint64_t sent = inPacket[HEADER] | inPacket[HEADER + 1] << 8;
	const auto ahead = static_cast<std::int16_t>(sent - m_Received);
	const std::uint64_t number = m_Received + static_cast<std::uint64_t>(ahead);
	if (ahead <= 0)
	{
		return std::nullopt;
	}
	std::vector<std::uint8_t> contents(inPacket.size() - OVERHEAD);
	if (crypto_aead_chacha20poly1305_ietf_decrypt(contents.data(), nullptr, nullptr, inPacket.data() + OPEN_PART,
	                                              inPacket.size() - OPEN_PART, inPacket.data(), OPEN_PART,
	                                              NonceOf(number).data(), m_ReceiveKey.data()) != 0)
	{
		return std::nullopt;
	}
	m_Received = number;
	return contents;
}

std::string PacketCipher::ChannelBinding() const
{
	// Sorted, because one end's key for sending is the other's for receiving.
	const auto [first, second] = std::minmax(m_SendKey, m_ReceiveKey);
	const Key both[] = {first, second};
	unsigned char hash[crypto_generichash_BYTES];
	crypto_generichash(hash, sizeof(hash), both[0].data(), sizeof(both), nullptr, 0);
	char text[2 * sizeof(hash) + 1];
	return sodium_bin2hex(text, sizeof(text), hash, sizeof(hash));
}

KeyExchange::KeyExchange()
{
	crypto_kx_keypair(m_Public.data(), m_Secret.data());
}

KeyExchange::~KeyExchange()
{
	sodium_memzero(m_Secret.data(), m_Secret.size());
}

std::optional<PacketCipher> KeyExchange::Finish(const PacketCipher::Key& inPeer, bool inIsServer) const
{
	const auto computeKeys = inIsServer ? &crypto_kx_server_session_keys : &crypto_kx_client_session_keys;
	PacketCipher::Key receive;
	PacketCipher::Key send;
	return computeKeys(receive.data(), send.data(), m_Public.data(), m_Secret.data(), inPeer.data()) == 0
	           ? std::optional(PacketCipher(send, receive))
	           : std::nullopt;
}

} // namespace engine
