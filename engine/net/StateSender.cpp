#include "engine/net/StateSender.h"

#include "engine/core/Log.h"
#include "engine/net/BitStream.h"
#include "engine/net/Replica.h"
#include "engine/net/StateReceiver.h"
#include "engine/net/Transport.h"

#include <algorithm>

namespace engine
{

namespace
{

template <class Visit>
void ForEachProperty(const NetType& inType, const NetType::PropertySet& inProperties, Visit inVisit)
{
	for (std::size_t i = 0; i < inType.Properties().size(); ++i)
	{
		if (inProperties.test(i))
		{
			inVisit(inType.Properties()[i], i);
		}
	}
}

} // namespace

void StateSender::Add(EntityId inEntity, const Replica& inValues, bool inIsController, int inStep)
{
	Known known;
	known.Values = &inValues;
	known.IsController = inIsController;
	known.Properties.resize(inValues.Type().Properties().size());
	for (std::size_t i = 0; i < known.Properties.size(); ++i)
	{
		known.Properties[i].SentAt = inStep;
		known.Properties[i].ChangedAt = inValues.Type().ReceivedBy(inIsController).test(i) ? inStep : 0;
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
		missing.set(i, values.ChangedAt(static_cast<int>(i)) > outKnown.Properties[i].ChangedAt);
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
		m_Candidates.push_back({inEntity, &outKnown, {}, inProperty.Priority * waited});
		m_Candidates.back().Properties.set(inIndex);
	});
	const NetType::PropertySet steady = missing & ~type.Interpolated();
	if (steady.any())
	{
		int urgency = 0;
		ForEachProperty(type, steady, [&](const Property& inProperty, std::size_t) {
			urgency = std::max(urgency, 10000 + inProperty.Priority);
		});
		m_Candidates.push_back({inEntity, &outKnown, steady, urgency});
	}
}

StateSender::Cost StateSender::CostOf(const Known& inKnown, const Property& inProperty)
{
	const int header = inKnown.Values->Type().PropertyIdBits() + 1;
	if (inProperty.Kind == PropertyKind::String || inProperty.Kind == PropertyKind::Token)
	{
		BitWriter written;
		inKnown.Values->Value(inProperty.Index).Write(inProperty, written);
		return {written.BitCount(), written.BitCount() + header};
	}
	const int declared = inProperty.DeclaredBits();
	return {declared, (inProperty.Kind == PropertyKind::Integer ? 32 : declared) + header};
}

void StateSender::Choose(const Candidate& inCandidate, Packet& outPacket)
{
	if (!ChooseAll(inCandidate, outPacket))
	{
		ChooseSome(inCandidate, outPacket);
	}
}

// False when the limits of a state are too narrow for all of it at once.
bool StateSender::ChooseAll(const Candidate& inCandidate, Packet& outPacket)
{
	Known& known = *inCandidate.Of;
	Cost sum;
	ForEachProperty(known.Values->Type(), inCandidate.Properties, [&](const Property& inProperty, std::size_t) {
		const Cost cost = CostOf(known, inProperty);
		sum.Declared += cost.Declared;
		sum.Real += cost.Real;
	});
	const std::size_t count = inCandidate.Properties.count();
	if (count > NetType::PACKET_PROPERTIES || sum.Declared > NetType::PACKET_BITS)
	{
		return false;
	}
	const bool fits = known.Chosen.count() + count <= NetType::PACKET_PROPERTIES &&
	                  known.ChosenBits + sum.Declared <= NetType::PACKET_BITS && sum.Real <= outPacket.BitsLeft;
	if (fits)
	{
		known.Chosen |= inCandidate.Properties;
		known.ChosenBits += sum.Declared;
		outPacket.BitsLeft -= sum.Real;
		outPacket.RoomLeft -= sum.Real;
	}
	return true;
}

// Those that have waited longest. One that is larger than the limits goes alone.
void StateSender::ChooseSome(const Candidate& inCandidate, Packet& outPacket)
{
	Known& known = *inCandidate.Of;
	std::vector<const Property*> oldest;
	ForEachProperty(known.Values->Type(), inCandidate.Properties,
	                [&](const Property& inProperty, std::size_t) { oldest.push_back(&inProperty); });
	std::stable_sort(oldest.begin(), oldest.end(), [&](const Property* inA, const Property* inB) {
		return known.Values->ChangedAt(inA->Index) < known.Values->ChangedAt(inB->Index);
	});
	for (const Property* property : oldest)
	{
		const Cost cost = CostOf(known, *property);
		const bool isAlone = known.Chosen.none();
		const bool fits = known.Chosen.count() < NetType::PACKET_PROPERTIES && cost.Real <= outPacket.BitsLeft &&
		                  known.ChosenBits + cost.Declared <= NetType::PACKET_BITS;
		if (cost.Real > Transport::MAX_DATAGRAM * 7)
		{
			Log::Error(known.Values->Type().Name() + "." + property->Path + " is too long to be sent");
			known.Properties[static_cast<std::size_t>(property->Index)].ChangedAt =
			    known.Values->ChangedAt(property->Index);
		}
		else if ((isAlone || fits) && cost.Real <= outPacket.RoomLeft)
		{
			known.Chosen.set(static_cast<std::size_t>(property->Index));
			known.ChosenBits += cost.Declared;
			outPacket.BitsLeft -= cost.Real;
			outPacket.RoomLeft -= cost.Real;
		}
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
		if (inPacket.BitsLeft > 0)
		{
			Choose(candidate, inPacket);
		}
	}
	for (const Candidate& candidate : m_Candidates)
	{
		if (candidate.Of->Chosen.any())
		{
			outPacket.WriteBool(true);
			WriteEntity(candidate.Entity, *candidate.Of, inPacket, outPacket, outSent);
		}
	}
	outPacket.WriteBool(false);
}

void StateSender::WriteEntity(EntityId inEntity, Known& outKnown, const Packet& inPacket, BitWriter& outPacket,
                              std::vector<SentProperty>& outSent)
{
	const NetType& type = outKnown.Values->Type();
	const int count = static_cast<int>(outKnown.Chosen.count());
	outPacket.WriteEntityId(inEntity);
	// A bit for each property, or a list: whatever is shorter.
	const bool isList = NetType::PROPERTY_COUNT_BITS + count * type.PropertyIdBits() < type.PropertyCount();
	outPacket.WriteBool(isList);
	if (isList)
	{
		outPacket.WriteBits(static_cast<std::uint32_t>(count), NetType::PROPERTY_COUNT_BITS);
	}
	for (const Property& property : type.Properties())
	{
		const auto index = static_cast<std::size_t>(property.Index);
		const bool isChosen = outKnown.Chosen.test(index);
		if (isList && isChosen)
		{
			outPacket.WriteBits(static_cast<std::uint32_t>(index), type.PropertyIdBits());
		}
		else if (!isList)
		{
			outPacket.WriteBool(isChosen);
		}
		if (!isChosen)
		{
			continue;
		}
		const WireValue& value = outKnown.Values->Value(property.Index);
		Told& told = outKnown.Properties[index];
		const bool isDifference = inPacket.HasBase && told.HasBase;
		if (inPacket.HasBase && WireValue::HasDifference(property))
		{
			outPacket.WriteBool(isDifference);
		}
		isDifference ? value.WriteDifference(property, WireValue{told.Base, nullptr}, outPacket)
		             : value.Write(property, outPacket);
		told.ChangedAt = outKnown.Values->ChangedAt(property.Index);
		told.SentAt = inPacket.Step;
		told.SentIn = inPacket.Number;
		outSent.push_back({inEntity, property.Index, value.Words});
	}
	outKnown.Chosen.reset();
	outKnown.ChosenBits = 0;
}

void StateSender::HandleArrived(const std::vector<SentProperty>& inSent)
{
	for (const SentProperty& sent : inSent)
	{
		const auto found = m_Known.find(sent.Entity);
		if (found == m_Known.end())
		{
			continue;
		}
		const auto index = static_cast<std::size_t>(sent.Property);
		Told& told = found->second.Properties[index];
		told.Base = sent.Words;
		told.HasBase = WireValue::HasDifference(found->second.Values->Type().Properties()[index]);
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
		Told& told = found->second.Properties[static_cast<std::size_t>(sent.Property)];
		if (told.SentIn == inPacket)
		{
			told.ChangedAt = 0;
			found->second.CleanAt = 0;
		}
		told.HasBase = told.HasBase && inIsCertain;
	}
}

} // namespace engine
