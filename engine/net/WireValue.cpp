#include "engine/net/WireValue.h"

#include "engine/net/BitStream.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace engine
{

namespace
{

std::size_t AxisCount(const Property& inProperty)
{
	const bool hasPosition = inProperty.Kind == PropertyKind::Vector || inProperty.Kind == PropertyKind::Transform;
	return hasPosition ? 3 : inProperty.Kind == PropertyKind::Float ? 1 : 0;
}

// Visits each float of the property with its index and its compression.
template <class Visit>
void ForEachFloat(const Property& inProperty, Visit inVisit)
{
	const std::size_t axes = AxisCount(inProperty);
	for (std::size_t i = 0; i < axes; ++i)
	{
		inVisit(i, inProperty.Axes[i]);
	}
	const bool hasRotation = inProperty.Kind == PropertyKind::Quaternion || inProperty.Kind == PropertyKind::Transform;
	for (std::size_t i = axes; hasRotation && i < axes + 4; ++i)
	{
		inVisit(i, inProperty.Component);
	}
}

// Returns a float of the property in its slots. The rotation of a transform is in the second slot.
float& FloatIn(const Property& inProperty, NetValue* inSlots, std::size_t inIndex)
{
	const bool isRotation = inProperty.Kind == PropertyKind::Transform && inIndex >= 3;
	return isRotation ? inSlots[1].Numbers[inIndex - 3] : inSlots[0].Numbers[inIndex];
}

} // namespace

WireValue WireValue::FromSlots(const Property& inProperty, const NetValue* inSlots)
{
	WireValue value;
	switch (inProperty.Kind)
	{
	case PropertyKind::Integer:
	case PropertyKind::Bool:
	case PropertyKind::Entity:
		value.Words[0] = static_cast<std::uint32_t>(inSlots->Integer);
		break;
	case PropertyKind::String:
	case PropertyKind::Token:
		value.Object = inSlots->Object;
		break;
	case PropertyKind::Guid:
		if (inSlots->Object != nullptr)
		{
			std::memcpy(value.Words.data(), inSlots->Object.get(), sizeof(Guid));
		}
		break;
	default:
		ForEachFloat(inProperty, [&](std::size_t inIndex, const FloatCompression& inCompression) {
			value.Words[inIndex] = inCompression.ToWire(FloatIn(inProperty, const_cast<NetValue*>(inSlots), inIndex));
		});
	}
	return value;
}

void WireValue::ToSlots(const Property& inProperty, NetValue* outSlots) const
{
	switch (inProperty.Kind)
	{
	case PropertyKind::Integer:
		outSlots->Integer = std::clamp(static_cast<std::int32_t>(Words[0]), inProperty.Min, inProperty.Max);
		break;
	case PropertyKind::Bool:
	case PropertyKind::Entity:
		outSlots->Integer = static_cast<std::int32_t>(Words[0]);
		break;
	case PropertyKind::String:
	case PropertyKind::Token:
		outSlots->Object = Object;
		break;
	case PropertyKind::Guid:
	{
		Guid guid;
		std::memcpy(guid.data(), Words.data(), sizeof(guid));
		outSlots->Object = std::make_shared<const Guid>(guid);
		break;
	}
	default:
		ForEachFloat(inProperty, [&](std::size_t inIndex, const FloatCompression& inCompression) {
			FloatIn(inProperty, outSlots, inIndex) = inCompression.FromWire(Words[inIndex]);
		});
	}
}

void WireValue::Write(const Property& inProperty, BitWriter& outPacket) const
{
	switch (inProperty.Kind)
	{
	case PropertyKind::Integer:
		// Always 32 bits, whatever the declared range.
		outPacket.WriteBits(Words[0], 32);
		break;
	case PropertyKind::Bool:
		outPacket.WriteBits(Words[0], 1);
		break;
	case PropertyKind::Entity:
		outPacket.WriteEntity(EntityRef(Words[0]));
		break;
	case PropertyKind::String:
	{
		const auto text = std::static_pointer_cast<const std::string>(Object);
		const std::string_view letters = text != nullptr ? std::string_view(*text) : std::string_view();
		inProperty.Encoding == TextEncoding::Ascii ? outPacket.WriteAscii(letters) : outPacket.WriteUtf8(letters);
		break;
	}
	case PropertyKind::Token:
		TokenRegistry::Write(outPacket, std::static_pointer_cast<const ProtocolToken>(Object));
		break;
	case PropertyKind::Guid:
		for (std::size_t i = 0; i < 4; ++i)
		{
			outPacket.WriteBits(Words[i], 32);
		}
		break;
	default:
		ForEachFloat(inProperty, [&](std::size_t inIndex, const FloatCompression& inCompression) {
			outPacket.WriteBits(Words[inIndex], inCompression.Bits);
		});
	}
}

WireValue WireValue::Read(const Property& inProperty, BitReader& inPacket)
{
	WireValue value;
	switch (inProperty.Kind)
	{
	case PropertyKind::Integer:
		value.Words[0] = inPacket.ReadBits(32);
		break;
	case PropertyKind::Bool:
		value.Words[0] = inPacket.ReadBits(1);
		break;
	case PropertyKind::Entity:
		value.Words[0] = inPacket.ReadEntity().Id();
		break;
	case PropertyKind::String:
		value.Object = std::make_shared<const std::string>(
		    inProperty.Encoding == TextEncoding::Ascii ? inPacket.ReadAscii() : inPacket.ReadUtf8());
		break;
	case PropertyKind::Token:
		value.Object = TokenRegistry::Read(inPacket);
		break;
	case PropertyKind::Guid:
		for (std::size_t i = 0; i < 4; ++i)
		{
			value.Words[i] = inPacket.ReadBits(32);
		}
		break;
	default:
		ForEachFloat(inProperty, [&](std::size_t inIndex, const FloatCompression& inCompression) {
			value.Words[inIndex] = inPacket.ReadBits(inCompression.Bits);
		});
	}
	return value;
}

namespace
{

// Zigzag encoding, so that small numbers of either sign need few bits: 0, -1, 1, -2 ... become 0, 1, 2, 3 ...
std::uint32_t ZigZagEncode(std::uint32_t inNumber)
{
	return inNumber << 1 ^ (0u - (inNumber >> 31));
}
std::uint32_t ZigZagDecode(std::uint32_t inFolded)
{
	return inFolded >> 1 ^ (0u - (inFolded & 1));
}

// Variable-length encoding of deltas: 0 for no change, 10 and a short number, 110 and a longer one, or 111 and the
// whole value.
int ShortBits(const FloatCompression& inCompression)
{
	return inCompression.Bits / 2 + 1;
}
int MediumBits(const FloatCompression& inCompression)
{
	return inCompression.Bits * 3 / 4 + 1;
}

} // namespace

void WireValue::WriteDelta(const Property& inProperty, const Base& inBase, BitWriter& outPacket) const
{
	for (std::size_t i = 0; i < AxisCount(inProperty); ++i)
	{
		const FloatCompression& axis = inProperty.Axes[i];
		const std::uint32_t difference = ZigZagEncode(Words[i] - inBase[i]);
		if (difference == 0)
		{
			outPacket.WriteBits(0b0, 1);
		}
		else if (difference >> ShortBits(axis) == 0)
		{
			outPacket.WriteBits(0b01 | difference << 2, 2 + ShortBits(axis));
		}
		else if (difference >> MediumBits(axis) == 0)
		{
			outPacket.WriteBits(0b011 | difference << 3, 3 + MediumBits(axis));
		}
		else
		{
			outPacket.WriteBits(0b111, 3);
			outPacket.WriteBits(Words[i], axis.Bits);
		}
	}
}

WireValue WireValue::ReadDelta(const Property& inProperty, const Base& inBase, BitReader& inPacket)
{
	WireValue value;
	ForEachFloat(inProperty, [&](std::size_t inIndex, const FloatCompression& inCompression) {
		std::uint32_t& word = value.Words[inIndex];
		word = inBase[inIndex];
		if (!inPacket.ReadBool())
		{
			return;
		}
		if (!inPacket.ReadBool())
		{
			word += ZigZagDecode(inPacket.ReadBits(ShortBits(inCompression)));
		}
		else if (!inPacket.ReadBool())
		{
			word += ZigZagDecode(inPacket.ReadBits(MediumBits(inCompression)));
		}
		else
		{
			word = inPacket.ReadBits(inCompression.Bits);
		}
	});
	return value;
}

// Every command and event uses these two. With the calls inlined, a property's kind is tested once instead of twice.
[[gnu::flatten]] void WriteAll(const NetObject& inObject, BitWriter& outPacket)
{
	for (const Property& property : inObject.Type().Properties())
	{
		const NetValue* slots = &inObject.SlotAt(inObject.SlotOffset() + property.FirstSlot);
		WireValue::FromSlots(property, slots).Write(property, outPacket);
	}
}

[[gnu::flatten]] void ReadAll(NetObject& outObject, BitReader& inPacket)
{
	for (const Property& property : outObject.Type().Properties())
	{
		WireValue::Read(property, inPacket)
		    .ToSlots(property, &outObject.SlotAt(outObject.SlotOffset() + property.FirstSlot));
	}
}

} // namespace engine
