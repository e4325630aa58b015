#pragma once

#include "engine/net/EntityRef.h"
#include "engine/net/NetType.h"
#include "engine/net/WireValue.h"

#include <cstdint>
#include <unordered_map>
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
	void Remove(EntityId inEntity) { m_Known.erase(inEntity); }
	void Clear() { m_Known.clear(); }
	// Another set of properties now.
	void SetController(EntityId inEntity, bool inIsController);

	struct Packet
	{
		std::uint16_t Number = 0;
		int Step = 0;
		bool HasBase = false; // differences may be used
		int BitsLeft = 0;     // to spend on states
		int RoomLeft = 0;     // in the datagram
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
		const Replica* Values = nullptr;
		bool IsController = false;
		int CleanAt = 0;         // nothing that changed until then is missing
		std::vector<int> ToldAt; // for each property the change that was last sent, by its step
		std::vector<Told> Properties;
		NetType::PropertySet HasBase;

		// For the packet that is being written.
		NetType::PropertySet Steady;
		NetType::PropertySet Chosen;
		int ChosenCount = 0;
		int ChosenBits = 0;
	};

	struct Candidate
	{
		EntityId Entity;
		Known* Of;
		int Property; // one that is interpolated, or STEADY for all the others that changed
		int Urgency;
	};
	static constexpr int STEADY = -1;

	// What a property takes: as it counts for the limits of its state, and really.
	struct Cost
	{
		int Declared = 0;
		int Real = 0;
	};

	void Collect(EntityId inEntity, Known& outKnown, int inStep);
	static void Choose(const Candidate& inCandidate, Packet& outPacket);
	static void ChooseSteady(Known& outKnown, Packet& outPacket);
	static void ChooseOne(Known& outKnown, const Property& inProperty, Packet& outPacket);
	static Cost CostOf(const Known& inKnown, const Property& inProperty, const Packet& inPacket);
	static bool IsJustMoving(const Known& inKnown, const Packet& inPacket);
	static void WriteEntity(EntityId inEntity, Known& outKnown, const Packet& inPacket, BitWriter& outPacket,
	                        std::vector<SentProperty>& outSent);

	std::unordered_map<EntityId, Known> m_Known;
	std::vector<Candidate> m_Candidates;
};

} // namespace engine
