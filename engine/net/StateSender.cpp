#include "engine/net/StateSender.h"

#include "engine/core/Log.h"
#include "engine/net/BitStream.h"
#include "engine/net/Replica.h"
#include "engine/net/Transport.h"

#include <algorithm>

namespace engine
{

namespace
{

template <class Visit>
void ForEachProperty(const NetType& inType, const NetType::PropertySet& inProperties, Visit inVisit)
{
	for (std::size_t i = inProperties._Find_first(); i < inProperties.size(); i = inProperties._Find_next(i))
	{
		inVisit(inType.Properties()[i], i);
	}
}

} // namespace

void StateSender::Add(EntityId inEntity, const Replica& inValues, bool inIsController, int inStep)
{
	Known known;
	known.Values = &inValues;
	known.IsController = inIsController;
	known.Properties.resize(inValues.Type().Properties().size());
	known.ToldAt.resize(known.Properties.size());
	for (std::size_t i = 0; i < known.Properties.size(); ++i)
	{
		known.Properties[i].SentAt = inStep;
		known.ToldAt[i] = inValues.Type().ReceivedBy(inIsController).test(i) ? inStep : 0;
	}
	m_Known.insert_or_assign(inEntity, std::move(known));
}

void StateSender::SetController(EntityId inEntity, bool inIsController)
{
	if (const auto found = m_Known.find(inEntity); found != m_Known.end())
	{
		found->second.IsController = inIsController;
		found->second.CleanAt = 0;
	}
}

void StateSender::Collect(EntityId inEntity, Known& outKnown, int inStep)
{
	const Replica& values = *outKnown.Values;
	if (values.LastChange() <= outKnown.CleanAt)
	{
		return;
	}
	const NetType& type = values.Type();
	NetType::PropertySet missing;
	for (std::size_t i = 0; i < outKnown.Properties.size(); ++i)
	{
		if (values.ChangedAt(static_cast<int>(i)) > outKnown.ToldAt[i])
		{
			missing.set(i);
		}
	}
	missing &= type.ReceivedBy(outKnown.IsController);
	if (missing.none())
	{
		outKnown.CleanAt = values.LastChange();
		return;
	}
	ForEachProperty(type, missing & type.Interpolated(), [&](const Property& inProperty, std::size_t inIndex) {
		// Whoever moves may wait a little; the longer, the more urgent.
		const int waited = std::clamp(inStep - outKnown.Properties[inIndex].SentAt, 1, 16);
		m_Candidates.push_back({inEntity, &outKnown, inProperty.Index, inProperty.Priority * waited});
	});
	outKnown.Steady = missing & ~type.Interpolated();
	if (outKnown.Steady.any())
	{
		int urgency = 0;
		ForEachProperty(type, outKnown.Steady, [&](const Property& inProperty, std::size_t) {
			urgency = std::max(urgency, 10000 + inProperty.Priority);
		});
		m_Candidates.push_back({inEntity, &outKnown, STEADY, urgency});
	}
}

StateSender::Cost StateSender::CostOf(const Known& inKnown, const Property& inProperty, const Packet& inPacket)
{
	const int header = inKnown.Values->Type().PropertyIdBits() + 1;
	if (inProperty.Kind == PropertyKind::String || inProperty.Kind == PropertyKind::Token)
	{
		BitWriter written;
		inKnown.Values->Value(inProperty.Index).Write(inProperty, written);
		return {written.BitCount(), written.BitCount() + header};
	}
	const int declared = inProperty.DeclaredBits();
	if (inPacket.HasBase && inKnown.HasBase.test(static_cast<std::size_t>(inProperty.Index)))
	{
		// What a difference takes on average; the link evens out what it really took.
		return {declared, declared * 2 / 3};
	}
	return {declared, (inProperty.Kind == PropertyKind::Integer ? 32 : declared) + header};
}

void StateSender::Choose(const Candidate& inCandidate, Packet& outPacket)
{
	if (inCandidate.Property == STEADY)
	{
		ChooseSteady(*inCandidate.Of, outPacket);
	}
	else if (outPacket.BitsLeft > 0)
	{
		const std::vector<Property>& properties = inCandidate.Of->Values->Type().Properties();
		ChooseOne(*inCandidate.Of, properties[static_cast<std::size_t>(inCandidate.Property)], outPacket);
	}
}

// What does not move evenly goes out together, also when that takes more than the packet's share: a receiver that sees
// one change without the other would be misled.
void StateSender::ChooseSteady(Known& outKnown, Packet& outPacket)
{
	Cost sum;
	std::vector<const Property*> oldest;
	ForEachProperty(outKnown.Values->Type(), outKnown.Steady, [&](const Property& inProperty, std::size_t) {
		const Cost cost = CostOf(outKnown, inProperty, outPacket);
		sum.Declared += cost.Declared;
		sum.Real += cost.Real;
		oldest.push_back(&inProperty);
	});
	const int count = static_cast<int>(oldest.size());
	if (count <= NetType::PACKET_PROPERTIES && sum.Declared <= NetType::PACKET_BITS && sum.Real <= outPacket.RoomLeft)
	{
		outKnown.Chosen |= outKnown.Steady;
		outKnown.ChosenCount += count;
		outKnown.ChosenBits += sum.Declared;
		outPacket.BitsLeft -= sum.Real;
		outPacket.RoomLeft -= sum.Real;
		return;
	}
	// Too many at once: those first that have waited longest.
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
		Log::Error(outKnown.Values->Type().Name() + "." + inProperty.Path + " is too long to be sent");
		outKnown.ToldAt[index] = outKnown.Values->ChangedAt(inProperty.Index);
		return;
	}
	// One that is larger than the limits goes alone.
	const bool isAlone = outKnown.ChosenCount == 0;
	const bool isWithinLimits = outKnown.ChosenCount < NetType::PACKET_PROPERTIES &&
	                            outKnown.ChosenBits + cost.Declared <= NetType::PACKET_BITS;
	if ((isAlone || isWithinLimits) && cost.Real <= outPacket.RoomLeft)
	{
		outKnown.Chosen.set(index);
		++outKnown.ChosenCount;
		outKnown.ChosenBits += cost.Declared;
		outPacket.BitsLeft -= cost.Real;
		outPacket.RoomLeft -= cost.Real;
	}
}

void StateSender::Write(BitWriter& outPacket, Packet inPacket, std::vector<SentProperty>& outSent)
{
	m_Candidates.clear();
	for (auto& [id, known] : m_Known)
	{
		Collect(id, known, inPacket.Step);
	}
	std::sort(m_Candidates.begin(), m_Candidates.end(),
	          [](const Candidate& inA, const Candidate& inB) { return inA.Urgency > inB.Urgency; });
	for (const Candidate& candidate : m_Candidates)
	{
		Choose(candidate, inPacket);
	}
	for (const Candidate& candidate : m_Candidates)
	{
		if (candidate.Of->ChosenCount > 0)
		{
			outPacket.WriteBool(true);
			WriteEntity(candidate.Entity, *candidate.Of, inPacket, outPacket, outSent);
		}
	}
	outPacket.WriteBool(false);
}

// Whoever walks changes the same few properties in every packet. They go without a list; one that stood still meanwhile
// costs next to nothing.
bool StateSender::IsJustMoving(const Known& inKnown, const Packet& inPacket)
{
	const NetType::PropertySet moving = inKnown.Values->Type().Moving();
	return inPacket.HasBase && (inKnown.Chosen & ~moving).none() && (moving & ~inKnown.HasBase).none() &&
	       inKnown.ChosenCount * 2 >= static_cast<int>(moving.count());
}

void StateSender::WriteEntity(EntityId inEntity, Known& outKnown, const Packet& inPacket, BitWriter& outPacket,
                              std::vector<SentProperty>& outSent)
{
	const NetType& type = outKnown.Values->Type();
	const bool isJustMoving = IsJustMoving(outKnown, inPacket);
	// A list of the properties, or a bit for each: whatever is shorter.
	const bool isList =
	    NetType::PROPERTY_COUNT_BITS + outKnown.ChosenCount * type.PropertyIdBits() < type.PropertyCount();
	outPacket.WriteEntityId(inEntity);
	outPacket.WriteBool(isJustMoving);
	if (!isJustMoving)
	{
		outPacket.WriteBool(isList);
		outPacket.WriteBits(static_cast<std::uint32_t>(outKnown.ChosenCount),
		                    isList ? NetType::PROPERTY_COUNT_BITS : 0);
		for (std::size_t i = 0; i < type.Properties().size() && !isList; ++i)
		{
			outPacket.WriteBool(outKnown.Chosen.test(i));
		}
	}
	ForEachProperty(
	    type, isJustMoving ? type.Moving() : outKnown.Chosen, [&](const Property& inProperty, std::size_t inIndex) {
		    const WireValue& value = outKnown.Values->Value(inProperty.Index);
		    Told& told = outKnown.Properties[inIndex];
		    const bool isDifference = inPacket.HasBase && outKnown.HasBase.test(inIndex);
		    if (!isJustMoving && isList)
		    {
			    outPacket.WriteBits(static_cast<std::uint32_t>(inIndex), type.PropertyIdBits());
		    }
		    if (!isJustMoving && inPacket.HasBase && WireValue::HasDifference(inProperty))
		    {
			    outPacket.WriteBool(isDifference);
		    }
		    isDifference ? value.WriteDifference(inProperty, told.Base, outPacket) : value.Write(inProperty, outPacket);
		    outKnown.ToldAt[inIndex] = outKnown.Values->ChangedAt(inProperty.Index);
		    told.SentAt = inPacket.Step;
		    told.SentIn = inPacket.Number;
		    outSent.push_back({inEntity, inProperty.Index, value.ToBase()});
	    });
	outKnown.Chosen.reset();
	outKnown.ChosenCount = 0;
	outKnown.ChosenBits = 0;
}

void StateSender::HandleArrived(const std::vector<SentProperty>& inSent)
{
	for (const SentProperty& sent : inSent)
	{
		if (const auto found = m_Known.find(sent.Entity); found != m_Known.end())
		{
			const auto index = static_cast<std::size_t>(sent.Property);
			const Property& property = found->second.Values->Type().Properties()[index];
			found->second.Properties[index].Base = sent.Value;
			found->second.HasBase.set(index, WireValue::HasDifference(property));
		}
	}
}

void StateSender::HandleLost(std::uint16_t inPacket, const std::vector<SentProperty>& inSent, bool inIsCertain)
{
	for (const SentProperty& sent : inSent)
	{
		const auto found = m_Known.find(sent.Entity);
		if (found == m_Known.end())
		{
			continue;
		}
		const auto index = static_cast<std::size_t>(sent.Property);
		if (found->second.Properties[index].SentIn == inPacket)
		{
			found->second.ToldAt[index] = 0;
			found->second.CleanAt = 0;
		}
		if (!inIsCertain)
		{
			found->second.HasBase.reset(index);
		}
	}
}

} // namespace engine
