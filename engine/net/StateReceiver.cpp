#include "engine/net/StateReceiver.h"

#include "engine/net/BitStream.h"

#include <algorithm>

namespace engine
{

void StateReceiver::Read(BitReader& inPacket, const Packet& inHeader, const Apply& inApply)
{
	while (inPacket.ReadBool())
	{
		const EntityId entity = inPacket.ReadEntityId();
		ReadEntity(entity, inPacket, inHeader, inApply);
	}
}

void StateReceiver::ReadEntity(EntityId inEntity, BitReader& inPacket, const Packet& inHeader, const Apply& inApply)
{
	const auto found = m_Known.find(inEntity);
	if (found == m_Known.end())
	{
		throw PacketError("the state of an unknown entity");
	}
	Known& known = found->second;
	const std::vector<Property>& properties = known.Type->Properties();
	const bool isList = inPacket.ReadBool();
	const std::size_t count = isList ? inPacket.ReadBits(NetType::PROPERTY_COUNT_BITS) : properties.size();
	for (std::size_t i = 0; i < count; ++i)
	{
		const std::size_t index = isList ? inPacket.ReadBits(known.Type->PropertyIdBits()) : i;
		if (index >= properties.size())
		{
			throw PacketError("an unknown property");
		}
		if (isList || inPacket.ReadBool())
		{
			inApply(inEntity, properties[index], ReadValue(known, properties[index], inPacket, inHeader));
		}
	}
}

WireValue StateReceiver::ReadValue(Known& outKnown, const Property& inProperty, BitReader& inPacket,
                                   const Packet& inHeader)
{
	if (!WireValue::HasDifference(inProperty))
	{
		return WireValue::Read(inProperty, inPacket);
	}
	std::deque<Past>& history = outKnown.History;
	const auto isUsable = [&](const Past& inPast) {
		return inPast.Property == inProperty.Index && inHeader.HasBase && !IsNewer(inPast.Packet, inHeader.Base);
	};
	const auto base = std::find_if(history.rbegin(), history.rend(), isUsable);
	WireValue value;
	if (inHeader.HasBase && inPacket.ReadBool())
	{
		if (base == history.rend())
		{
			throw PacketError("a difference from nothing");
		}
		value = WireValue::ReadDifference(inProperty, base->Value, inPacket);
	}
	else
	{
		value = WireValue::Read(inProperty, inPacket);
	}
	// The sender never goes back to a value older than the base of this packet.
	if (base != history.rend())
	{
		const std::uint16_t kept = base->Packet;
		std::erase_if(history, [&](const Past& inPast) {
			return inPast.Property == inProperty.Index && IsNewer(kept, inPast.Packet);
		});
	}
	constexpr std::size_t MAX_PAST = 2048;
	if (history.size() == MAX_PAST)
	{
		throw PacketError("too many values without an answer");
	}
	history.push_back({inHeader.Number, inProperty.Index, value});
	return value;
}

} // namespace engine
