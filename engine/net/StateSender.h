#pragma once

#include "engine/net/EntityRef.h"
#include "engine/net/NetType.h"
#include "engine/net/WireValue.h"

#include <cstdint>
#include <vector>

namespace engine
{

class BitWriter;
class Replica;

// A property that travelled in a packet.
struct SentProperty
{
	EntityId Entity = 0;
	int Property = 0;
	WireValue::Base Value{};
};

// What the other end of a link knows of the entities that this end tells it of. Each packet takes the most urgent of
// what it does not know yet; what has arrived serves as the base of differences.
class StateSender
{
public:
	// From the packet on in which the entity's creation has arrived. What its creation told need not be told again.
	void Add(EntityId inEntity, const Replica& inValues, bool inIsController, int inStep);
	void Remove(EntityId inEntity);
	void Clear() { m_Known.clear(); }
	// Another set of properties now.
	void SetController(EntityId inEntity, bool inIsController);

	struct Packet
	{
		std::uint16_t Number = 0;
		int Step = 0;
		bool HasBaseline = false; // differences may be used
		int BitsLeft = 0;         // to spend on states
		int RoomLeft = 0;         // in the datagram
	};
	void Write(BitWriter& outPacket, Packet inPacket, std::vector<SentProperty>& outSent);

	void HandleArrived(const std::vector<SentProperty>& inSent);
	// Lost, or, when that is not certain, unfit as a base as well.
	void HandleLost(std::uint16_t inPacket, const std::vector<SentProperty>& inSent, bool inIsCertain);

private:
	struct Told
	{
		int SentAt = 0; // the step
		std::uint16_t SentIn = 0;
		WireValue::Base Base{};
	};

	struct Known
	{
		EntityId Entity = 0;
		bool IsController = false;
		const Replica* Values = nullptr;
		const NetType* Type = nullptr;
		int CollectedAt = 0; // what changed until this step has been sent, or stands among the missing
		PropertySet Missing; // also those that it would only get in the other role
		PropertySet HasBaseline;
		std::vector<Told> Properties;

		// For the packet that is being written.
		PropertySet Chosen;
		int ChosenCount = 0;
		int ChosenBits = 0;

		PropertySet Due() const { return Missing & Type->ReceivedBy(IsController); }
		PropertySet DueSteady() const { return Due() & ~Type->Interpolated(); }
	};

	// What waits to be sent: one interpolated property, or all others of an entity. Small, since every packet sorts
	// some dozens of them.
	struct Candidate
	{
		std::uint16_t Urgency;
		std::uint16_t Property;
		std::uint32_t Known;
	};

	// What a property takes: as it counts for the limits of its state, and really.
	struct Cost
	{
		int Declared = 0;
		int Real = 0;
	};

	Known* Find(EntityId inEntity);
	template <class Visit>
	void ForEachSent(const std::vector<SentProperty>& inSent, Visit inVisit);
	void Collect(std::uint32_t inKnown, int inStep);
	static void ChooseSteady(Known& outKnown, Packet& outPacket);
	static void ChooseOne(Known& outKnown, const Property& inProperty, Packet& outPacket);
	static Cost CostOf(const Known& inKnown, const Property& inProperty, const Packet& inPacket);
	static bool IsJustMoving(const Known& inKnown, const Packet& inPacket);
	static void WriteEntity(Known& outKnown, const Packet& inPacket, BitWriter& outPacket,
	                        std::vector<SentProperty>& outSent);

	std::vector<Known> m_Known; // by their numbers

	// For the packet that is being written, most urgent first.
	std::vector<Candidate> m_Steady;
	std::vector<Candidate> m_Moving;
};

} // namespace engine
