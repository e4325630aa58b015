#pragma once

#include "engine/net/BitStream.h"
#include "engine/net/EntityRef.h"
#include "engine/net/NetType.h"
#include "engine/net/WireValue.h"

#include <cstdint>
#include <vector>

namespace engine
{

class Replica;

struct SentProperty
{
	EntityId Entity = 0;
	int Property = 0;
	WireValue::Base Value{};
};

// Sends the entity states to one peer. Each packet takes the unsent changes of highest priority, with delta compression
// (delta encoding): the baselines are values that the peer has acknowledged.
class StateSender
{
public:
	// Call it once the peer has acknowledged the spawn. The values in the spawn message are not sent again.
	void Add(EntityId inEntity, const Replica& inValues, bool inIsController, int inStep);
	void Remove(EntityId inEntity);
	void Clear() { m_Known.clear(); }
	// The controller receives other properties than the other peers.
	void SetController(EntityId inEntity, bool inIsController);

	struct Packet
	{
		std::uint16_t Number = 0;
		int Step = 0;
		bool HasBaseline = false; // deltas may be used
		int RoomLeft = 0;         // bits left in the datagram
	};
	void Write(BitWriter& outPacket, Packet inPacket, std::vector<SentProperty>& outSent);

	void HandleArrived(const std::vector<SentProperty>& inSent);
	// Marks the properties as unsent. If the loss is not certain, their baselines are dropped as well.
	void HandleLost(std::uint16_t inPacket, const std::vector<SentProperty>& inSent, bool inIsCertain);

private:
	struct LastSent
	{
		int SentAt = 0; // simulation step
		std::uint16_t SentIn = 0;
		WireValue::Base Base{};
	};

	struct Known
	{
		EntityId Entity = 0;
		bool IsController = false;
		const Replica* Values = nullptr;
		const NetType* Type = nullptr;
		int CollectedAt = 0; // changes up to this step are sent or missing
		PropertySet Unsent;  // not sent yet, including changes for the other role
		PropertySet HasBaseline;
		std::vector<LastSent> Properties;

		// For the packet being written.
		PropertySet Chosen;
		int ChosenCount = 0;
		int ChosenBits = 0;

		PropertySet Due() const { return Unsent & Type->ReceivedBy(IsController); }
		PropertySet DueSteady() const { return Due() & ~Type->Interpolated(); }
	};

	// A candidate for the next packet: one interpolated property, or all other properties of an entity. Small, because
	// every packet sorts dozens of them.
	struct Candidate
	{
		std::uint16_t Urgency;
		std::uint16_t Property;
		std::uint32_t Known;
	};

	// The size of a property in bits: as it counts for the limits in NetType, and as it is sent.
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
	static PropertySet WriteEntity(const Known& inKnown, const Packet& inPacket, BitWriter& outPacket);
	static void MarkSent(Known& outKnown, const PropertySet& inWritten, const Packet& inPacket,
	                     std::vector<SentProperty>& outSent);

	std::vector<Known> m_Known; // sorted by entity

	// For the packet being written, sorted by priority.
	std::vector<Candidate> m_Steady;
	std::vector<Candidate> m_Moving;
	BitWriter m_Entity; // changes of one entity
};

} // namespace engine
