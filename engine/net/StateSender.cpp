#include "engine/net/StateSender.h"

#include "engine/core/Log.h"
#include "engine/net/BitStream.h"
#include "engine/net/Replica.h"
#include "engine/net/Transport.h"

#include <algorithm>
#include <functional>

namespace engine
{

void StateSender::Add(EntityId inEntity, const Replica& inValues, bool inIsController, int inStep)
{
	Known known;
	known.Entity = inEntity;
	known.IsController = inIsController;
	known.Values = &inValues;
	known.Type = &inValues.Type();
	known.CollectedAt = inStep;
	known.Unsent = inValues.ChangedAfter(0) & ~known.Type->ReceivedBy(inIsController);
	known.Properties.assign(known.Type->Properties().size(), {.SentAt = inStep});
	Remove(inEntity);
	m_Known.insert(std::ranges::lower_bound(m_Known, inEntity, {}, &Known::Entity), std::move(known));
}

void StateSender::Remove(EntityId inEntity)
{
	std::erase_if(m_Known, [&](const Known& inKnown) { return inKnown.Entity == inEntity; });
}

StateSender::Known* StateSender::Find(EntityId inEntity)
{
	const auto found = std::ranges::lower_bound(m_Known, inEntity, {}, &Known::Entity);
	return found != m_Known.end() && found->Entity == inEntity ? &*found : nullptr;
}

void StateSender::SetController(EntityId inEntity, bool inIsController)
{
	if (Known* known = Find(inEntity))
	{
		known->IsController = inIsController;
	}
}

void StateSender::Collect(std::uint32_t inKnown, int inStep)
{
	Known& known = m_Known[inKnown];
	if (known.Values->LastChange() > known.CollectedAt)
	{
		known.Unsent |= known.Values->ChangedAfter(known.CollectedAt);
		known.CollectedAt = known.Values->LastChange();
	}
	if (known.Unsent.none())
	{
		return;
	}
	const std::vector<Property>& properties = known.Type->Properties();
	for (const std::size_t index : Members(known.Due() & known.Type->Interpolated()))
	{
		// Interpolated properties can wait a little. Their priority rises with the time since they were last sent.
		const int urgency = properties[index].Priority * std::clamp(inStep - known.Properties[index].SentAt, 1, 16);
		m_Moving.push_back({static_cast<std::uint16_t>(urgency), static_cast<std::uint16_t>(index), inKnown});
	}
	int priority = 0;
	for (const std::size_t index : Members(known.DueSteady()))
	{
		priority = std::max(priority, properties[index].Priority);
	}
	if (priority > 0)
	{
		m_Steady.push_back({static_cast<std::uint16_t>(priority), 0, inKnown});
	}
}

StateSender::Cost StateSender::CostOf(const Known& inKnown, const Property& inProperty, const Packet& inPacket)
{
	const int header = inKnown.Type->PropertyIdBits() + 1;
	if (inProperty.Kind == PropertyKind::String || inProperty.Kind == PropertyKind::Token)
	{
		BitWriter written;
		inKnown.Values->Value(inProperty.Index).Write(inProperty, written);
		return {written.BitCount(), written.BitCount() + header};
	}
	const int declared = inProperty.DeclaredBits();
	if (inPacket.HasBaseline && inKnown.HasBaseline[static_cast<std::size_t>(inProperty.Index)])
	{
		// The average size of a delta.
		return {declared, declared * 2 / 3};
	}
	return {declared, (inProperty.Kind == PropertyKind::Integer ? 32 : declared) + header};
}

// Changes that are not interpolated are sent together, even if that exceeds the bandwidth: a peer that receives one
// change without the other would be misled.
void StateSender::ChooseSteady(Known& outKnown, Packet& outPacket)
{
	Cost sum;
	int count = 0;
	const std::vector<Property>& properties = outKnown.Type->Properties();
	const PropertySet steady = outKnown.DueSteady();
	for (const std::size_t index : Members(steady))
	{
		const Cost cost = CostOf(outKnown, properties[index], outPacket);
		sum.Declared += cost.Declared;
		sum.Real += cost.Real;
		++count;
	}
	if (count <= NetType::PACKET_PROPERTIES && sum.Declared <= NetType::PACKET_BITS && sum.Real <= outPacket.RoomLeft)
	{
		outKnown.Chosen |= steady;
		outKnown.ChosenCount += count;
		outKnown.ChosenBits += sum.Declared;
		outPacket.RoomLeft -= sum.Real;
		return;
	}
	// Too many for one packet: starts with those that have waited longest.
	std::vector<const Property*> oldest;
	for (const std::size_t index : Members(steady))
	{
		oldest.push_back(&properties[index]);
	}
	std::stable_sort(oldest.begin(), oldest.end(), [&](const Property* inA, const Property* inB) {
		return outKnown.Values->ChangedAt(inA->Index) < outKnown.Values->ChangedAt(inB->Index);
	});
	for (const Property* property : oldest)
	{
		ChooseOne(outKnown, *property, outPacket);
	}
}

void StateSender::ChooseOne(Known& outKnown, const Property& inProperty, Packet& outPacket)
{
	const auto index = static_cast<std::size_t>(inProperty.Index);
	const Cost cost = CostOf(outKnown, inProperty, outPacket);
	if (cost.Real > Transport::MAX_DATAGRAM * 7)
	{
		Log::Error(outKnown.Type->Name() + "." + inProperty.Path + " is too long to be sent");
		outKnown.Unsent[index] = false;
		return;
	}
	// A property that exceeds the limits is sent alone.
	const bool isAlone = outKnown.ChosenCount == 0;
	const bool isWithinLimits = outKnown.ChosenCount < NetType::PACKET_PROPERTIES &&
	                            outKnown.ChosenBits + cost.Declared <= NetType::PACKET_BITS;
	if ((isAlone || isWithinLimits) && cost.Real <= outPacket.RoomLeft)
	{
		outKnown.Chosen[index] = true;
		++outKnown.ChosenCount;
		outKnown.ChosenBits += cost.Declared;
		outPacket.RoomLeft -= cost.Real;
	}
}

void StateSender::Write(BitWriter& outPacket, Packet inPacket, std::vector<SentProperty>& outSent)
{
	const int maxBits = outPacket.BitCount() + inPacket.RoomLeft;
	m_Steady.clear();
	m_Moving.clear();
	for (std::uint32_t i = 0; i < m_Known.size(); ++i)
	{
		Collect(i, inPacket.Step);
	}
	std::ranges::sort(m_Steady, std::greater(), &Candidate::Urgency);
	for (const Candidate& candidate : m_Steady)
	{
		ChooseSteady(m_Known[candidate.Known], inPacket);
	}
	std::ranges::sort(m_Moving, std::greater(), &Candidate::Urgency);
	for (auto candidate = m_Moving.begin(); candidate != m_Moving.end() && inPacket.RoomLeft > 0; ++candidate)
	{
		Known& known = m_Known[candidate->Known];
		ChooseOne(known, known.Type->Properties()[candidate->Property], inPacket);
	}
	for (Known& known : m_Known)
	{
		if (known.ChosenCount == 0)
		{
			continue;
		}
		m_Entity.Clear();
		m_Entity.WriteBool(true);
		const PropertySet written = WriteEntity(known, inPacket, m_Entity);
		// The costs were estimates. What doesn't fit stays unsent until the next packet.
		if (outPacket.BitCount() + m_Entity.BitCount() <= maxBits)
		{
			outPacket.Append(m_Entity);
			MarkSent(known, written, inPacket, outSent);
		}
		known.Chosen.reset();
		known.ChosenCount = 0;
		known.ChosenBits = 0;
	}
	outPacket.WriteBool(false);
}

// A moving entity changes the same few properties in every packet. These are sent without a list; one that has not
// changed costs almost nothing.
bool StateSender::IsJustMoving(const Known& inKnown, const Packet& inPacket)
{
	const PropertySet& moving = inKnown.Type->Moving();
	return inPacket.HasBaseline && (inKnown.Chosen & ~moving).none() && (moving & ~inKnown.HasBaseline).none() &&
	       inKnown.ChosenCount * 2 >= inKnown.Type->MovingCount();
}

// Returns the properties that it has written.
PropertySet StateSender::WriteEntity(const Known& inKnown, const Packet& inPacket, BitWriter& outPacket)
{
	const NetType& type = *inKnown.Type;
	const bool isJustMoving = IsJustMoving(inKnown, inPacket);
	// Either a list of the properties, or a bit for each, whichever is shorter.
	const bool isList =
	    NetType::PROPERTY_COUNT_BITS + inKnown.ChosenCount * type.PropertyIdBits() < type.PropertyCount();
	outPacket.WriteEntityId(inKnown.Entity);
	outPacket.WriteBool(isJustMoving);
	if (!isJustMoving)
	{
		outPacket.WriteBool(isList);
		outPacket.WriteBits(static_cast<std::uint32_t>(inKnown.ChosenCount), isList ? NetType::PROPERTY_COUNT_BITS : 0);
		for (std::size_t i = 0; i < type.Properties().size() && !isList; ++i)
		{
			outPacket.WriteBool(inKnown.Chosen.test(i));
		}
	}
	const PropertySet written = isJustMoving ? type.Moving() : inKnown.Chosen;
	for (const std::size_t index : Members(written))
	{
		const Property& property = type.Properties()[index];
		const WireValue& value = inKnown.Values->Value(property.Index);
		const bool isDifference = isJustMoving || (inPacket.HasBaseline && inKnown.HasBaseline[index]);
		if (!isJustMoving && isList)
		{
			outPacket.WriteBits(static_cast<std::uint32_t>(index), type.PropertyIdBits());
		}
		if (!isJustMoving && inPacket.HasBaseline && WireValue::SupportsDelta(property))
		{
			outPacket.WriteBool(isDifference);
		}
		isDifference ? value.WriteDelta(property, inKnown.Properties[index].Base, outPacket)
		             : value.Write(property, outPacket);
	}
	return written;
}

void StateSender::MarkSent(Known& outKnown, const PropertySet& inWritten, const Packet& inPacket,
                           std::vector<SentProperty>& outSent)
{
	for (const std::size_t index : Members(inWritten))
	{
		const int property = static_cast<int>(index);
		outKnown.Properties[index].SentAt = inPacket.Step;
		outKnown.Properties[index].SentIn = inPacket.Number;
		outSent.push_back({outKnown.Entity, property, outKnown.Values->Value(property).ToBaseline()});
	}
	outKnown.Unsent &= ~inWritten;
}

// Visits the properties whose entity is still known. Those of one entity are adjacent.
template <class Visit>
void StateSender::ForEachSent(const std::vector<SentProperty>& inSent, Visit inVisit)
{
	Known* known = nullptr;
	for (const SentProperty& sent : inSent)
	{
		if (known == nullptr || known->Entity != sent.Entity)
		{
			known = Find(sent.Entity);
		}
		if (known != nullptr)
		{
			inVisit(*known, static_cast<std::size_t>(sent.Property), sent.Value);
		}
	}
}

void StateSender::HandleArrived(const std::vector<SentProperty>& inSent)
{
	ForEachSent(inSent, [](Known& outKnown, std::size_t inIndex, const WireValue::Base& inValue) {
		outKnown.Properties[inIndex].Base = inValue;
		outKnown.HasBaseline[inIndex] = WireValue::SupportsDelta(outKnown.Type->Properties()[inIndex]);
	});
}

void StateSender::HandleLost(std::uint16_t inPacket, const std::vector<SentProperty>& inSent, bool inIsCertain)
{
	ForEachSent(inSent, [&](Known& outKnown, std::size_t inIndex, const WireValue::Base&) {
		if (outKnown.Properties[inIndex].SentIn == inPacket)
		{
			outKnown.Unsent[inIndex] = true;
		}
		if (!inIsCertain)
		{
			outKnown.HasBaseline[inIndex] = false;
		}
	});
}

} // namespace engine
