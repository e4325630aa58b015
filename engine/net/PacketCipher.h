#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine
{

// Authenticated encryption of a connection's packets. Each direction has its own key and numbers its packets; the
// number is the nonce. An old number is refused, which prevents replay attacks.
//
// An encrypted packet: its header, which is authenticated but readable, the lowest 16 bits of its number, the contents,
// and the authentication tag.
class PacketCipher
{
public:
	using Key = std::array<std::uint8_t, 32>;

	static constexpr std::size_t HEADER = 2;
	static constexpr std::size_t OVERHEAD = HEADER + 2 + 16;

	// The keys come from a KeyExchange.
	PacketCipher(const Key& inSendKey, const Key& inReceiveKey) : m_SendKey(inSendKey), m_ReceiveKey(inReceiveKey) {}
	// A copy would use the same nonces again.
	PacketCipher(const PacketCipher&) = delete;
	PacketCipher(PacketCipher&&) = default;
	PacketCipher& operator=(const PacketCipher&) = delete;
	PacketCipher& operator=(PacketCipher&&) = default;

	// Appends the encrypted contents to the packet's header.
	void Seal(std::span<const std::uint8_t> inContents, std::vector<std::uint8_t>& outPacket);
	// Returns the contents, or std::nullopt if the packet is forged, or older than one that has been opened.
	std::optional<std::vector<std::uint8_t>> Open(std::span<const std::uint8_t> inPacket);

	// A hash of the keys, as hexadecimal digits. It is the same on both ends, unless a man in the middle has exchanged
	// keys with each of them.
	std::string ChannelBinding() const;

private:
	Key m_SendKey;
	Key m_ReceiveKey;
	std::uint64_t m_Sent = 0;     // number of the newest packet
	std::uint64_t m_Received = 0; // number of the newest packet
};

// One end's part in a Diffie-Hellman key exchange. Each connection needs new ones, because its packet numbers begin
// again.
class KeyExchange
{
public:
	KeyExchange();
	~KeyExchange();
	KeyExchange(const KeyExchange&) = delete;
	KeyExchange& operator=(const KeyExchange&) = delete;

	const PacketCipher::Key& PublicKey() const { return m_Public; }
	// Returns std::nullopt if the peer's public key is invalid.
	std::optional<PacketCipher> Finish(const PacketCipher::Key& inPeer, bool inIsServer) const;

private:
	PacketCipher::Key m_Public{};
	PacketCipher::Key m_Secret{};
};

} // namespace engine
