#pragma once

#include "engine/net/NetObject.h"

#include <array>
#include <cstdint>
#include <memory>

namespace engine
{

class BitReader;
class BitWriter;

// A property's value as packets carry it: whole numbers for what has a fixed length, the shared object for the rest.
// Two values that are equal here look the same at the other end.
struct WireValue
{
	std::array<std::uint32_t, 7> Words{};
	std::shared_ptr<const void> Object;

	bool operator==(const WireValue&) const = default;

	static WireValue FromSlots(const Property& inProperty, const NetValue* inSlots);
	// Throws a PacketError for what is no number.
	void ToSlots(const Property& inProperty, NetValue* outSlots) const;

	void Write(const Property& inProperty, BitWriter& outPacket) const;
	static WireValue Read(const Property& inProperty, BitReader& inPacket);

	// The first words are all that floats and vectors have.
	using Base = std::array<std::uint32_t, 3>;
	Base ToBaseline() const { return {Words[0], Words[1], Words[2]}; }
	// The same, as the difference from a value that the other end has.
	void WriteDelta(const Property& inProperty, const Base& inBase, BitWriter& outPacket) const;
	static WireValue ReadDelta(const Property& inProperty, const Base& inBase, BitReader& inPacket);
	static bool SupportsDelta(const Property& inProperty)
	{
		return inProperty.Kind == PropertyKind::Float || inProperty.Kind == PropertyKind::Vector;
	}
};

// Every property of an event, command input or result, one after the other in its own encoding.
void WriteAll(const NetObject& inObject, BitWriter& outPacket);
void ReadAll(NetObject& outObject, BitReader& inPacket);

} // namespace engine
