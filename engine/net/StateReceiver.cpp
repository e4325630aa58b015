#include "engine/net/StateReceiver.h"

#include "engine/net/BitStream.h"

#include <algorithm>

namespace engine
{

void StateReceiver::Add(EntityId inEntity, const NetType& inType)
{
	m_Known.insert_or_assign(inEntity, Known{&inType, {}});
	m_LastAdded = inEntity;
}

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
	const auto read = [&](std::size_t inIndex, bool inIsDifference) {
		inApply(inEntity, properties[inIndex],
		        ReadValue(known, properties[inIndex], inPacket, inHeader, inIsDifference));
	};
	PropertySet listed = known.Type->Moving();
	const bool isJustMoving = inPacket.ReadBool();
	if (!isJustMoving && inPacket.ReadBool())
	{
		const std::size_t count = inPacket.ReadBits(NetType::PROPERTY_COUNT_BITS);
		for (std::size_t i = 0; i < count; ++i)
		{
			const std::size_t index = inPacket.ReadBits(known.Type->PropertyIdBits());
			if (index >= properties.size())
			{
				throw PacketError("an unknown property");
			}
			read(index, false);
		}
		return;
	}
	for (std::size_t i = 0; i < properties.size() && !isJustMoving; ++i)
	{
		listed.set(i, inPacket.ReadBool());
	}
	for (std::size_t i = 0; i < properties.size(); ++i)
	{
		if (listed.test(i))
		{
			read(i, isJustMoving);
		}
	}
}

WireValue StateReceiver::ReadValue(Known& outKnown, const Property& inProperty, BitReader& inPacket,
                                   const Packet& inHeader, bool inIsDifference)
{
	if (!WireValue::SupportsDelta(inProperty))
	{
		return WireValue::Read(inProperty, inPacket);
	}
	std::deque<Past>& history = outKnown.History;
	const auto oldest = std::find_if(history.rbegin(), history.rend(), [&](const Past& inPast) {
		return inPast.Property == inProperty.Index && inPast.Packet <= inHeader.Base;
	});
	WireValue value;
	if (inIsDifference || (inHeader.HasBaseline && inPacket.ReadBool()))
	{
		if (!inHeader.HasBaseline || oldest == history.rend())
		{
			throw PacketError("a delta without its baseline");
		}
		value = WireValue::ReadDelta(inProperty, oldest->Value, inPacket);
	}
	else
	{
		value = WireValue::Read(inProperty, inPacket);
	}
	// The sender never returns to an older baseline.
	if (oldest != history.rend())
	{
		const std::int64_t kept = oldest->Packet;
		std::erase_if(history,
		              [&](const Past& inPast) { return inPast.Property == inProperty.Index && inPast.Packet < kept; });
	}
	constexpr std::size_t MAX_PAST = 2048;
	if (history.size() == MAX_PAST)
	{
		throw PacketError("too many unacknowledged values");
	}
	history.push_back({inHeader.Number, inProperty.Index, value.ToBaseline()});
	return value;
}

} // namespace engine
