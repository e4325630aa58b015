#pragma once

#include "engine/net/EntityRef.h"
#include "engine/net/WireValue.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <unordered_map>

namespace engine
{

class BitReader;
class NetType;

// Reads the states that a StateSender wrote. It remembers the entities that the peer has sent, even if they are gone
// here, and past values as baselines for the deltas.
class StateReceiver
{
public:
	void Add(EntityId inEntity, const NetType& inType);
	void Remove(EntityId inEntity) { m_Known.erase(inEntity); }
	void Clear() { m_Known.clear(); }
	bool Knows(EntityId inEntity) const { return m_Known.contains(inEntity); }
	std::size_t Count() const { return m_Known.size(); }
	EntityId LastAdded() const { return m_LastAdded; }

	struct Packet
	{
		std::int64_t Number = 0; // never wraps around: baselines may be hours old
		bool HasBaseline = false;
		// The newest packet that the sender knew to have arrived. Without one, the oldest that could still have been a
		// baseline: after a stall, the receiver finds many packets that were sent before any acknowledgement of its own
		// arrived.
		std::int64_t Base = 0;
	};
	using Apply = std::function<void(EntityId, const Property&, const WireValue&)>;
	void Read(BitReader& inPacket, const Packet& inHeader, const Apply& inApply);

private:
	struct Past
	{
		std::int64_t Packet;
		int Property;
		WireValue::Base Value;
	};

	struct Known
	{
		const NetType* Type;
		std::deque<Past> History;
	};

	void ReadEntity(EntityId inEntity, BitReader& inPacket, const Packet& inHeader, const Apply& inApply);
	// A bit in front of each value marks deltas, unless all values of the entity are deltas.
	WireValue ReadValue(Known& outKnown, const Property& inProperty, BitReader& inPacket, const Packet& inHeader,
	                    bool inIsDifference);

	std::unordered_map<EntityId, Known> m_Known;
	EntityId m_LastAdded = 0;
};

} // namespace engine
