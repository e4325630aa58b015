#pragma once

#include "engine/net/NetObject.h"

#include <array>
#include <cstdint>
#include <memory>

namespace engine
{

class BitReader;
class BitWriter;

// A property's value as it is sent: quantized numbers if it has a fixed length, otherwise the shared object. Two equal
// values look the same to the receiver.
struct WireValue
{
	std::array<std::uint32_t, 7> Words{};
	std::shared_ptr<const void> Object;

	bool operator==(const WireValue&) const = default;

	static WireValue FromSlots(const Property& inProperty, const NetValue* inSlots);
	// Throws a PacketError for NaN and infinity.
	void ToSlots(const Property& inProperty, NetValue* outSlots) const;

	void Write(const Property& inProperty, BitWriter& outPacket) const;
	static WireValue Read(const Property& inProperty, BitReader& inPacket);

	// Baseline of delta compression. Floats and vectors only use the first words.
	using Base = std::array<std::uint32_t, 3>;
	Base ToBaseline() const { return {Words[0], Words[1], Words[2]}; }
	// Delta compression: the difference from a value that the peer has.
	void WriteDelta(const Property& inProperty, const Base& inBase, BitWriter& outPacket) const;
	static WireValue ReadDelta(const Property& inProperty, const Base& inBase, BitReader& inPacket);
	static bool SupportsDelta(const Property& inProperty)
	{
		return inProperty.Kind == PropertyKind::Float || inProperty.Kind == PropertyKind::Vector;
	}
};

// Write and read all properties of an event, command input or result, each in its own encoding.
void WriteAll(const NetObject& inObject, BitWriter& outPacket);
void ReadAll(NetObject& outObject, BitReader& inPacket);

} // namespace engine
