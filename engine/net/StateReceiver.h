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

// Reads the states that a StateSender wrote. It remembers the entities that the other end has told of, also when they
// are gone here, and past values, from which differences count.
class StateReceiver
{
public:
	void Add(EntityId inEntity, const NetType& inType) { m_Known.insert_or_assign(inEntity, Known{&inType, {}}); }
	void Remove(EntityId inEntity) { m_Known.erase(inEntity); }
	void Clear() { m_Known.clear(); }
	bool Knows(EntityId inEntity) const { return m_Known.contains(inEntity); }
	std::size_t Count() const { return m_Known.size(); }

	struct Packet
	{
		std::uint16_t Number = 0;
		bool HasBase = false;
		std::uint16_t Base = 0; // the latest packet that the sender knew to have arrived
	};
	using Apply = std::function<void(EntityId, const Property&, const WireValue&)>;
	void Read(BitReader& inPacket, const Packet& inHeader, const Apply& inApply);

private:
	struct Past
	{
		std::uint16_t Packet;
		int Property;
		WireValue::Base Value;
	};

	struct Known
	{
		const NetType* Type;
		std::deque<Past> History;
	};

	void ReadEntity(EntityId inEntity, BitReader& inPacket, const Packet& inHeader, const Apply& inApply);
	// Differences have a bit in front that says so, unless all of an entity's are.
	WireValue ReadValue(Known& outKnown, const Property& inProperty, BitReader& inPacket, const Packet& inHeader,
	                    bool inIsDifference);

	std::unordered_map<EntityId, Known> m_Known;
};

// Whether one packet number follows another; they start over after 65536.
inline bool IsNewer(std::uint16_t inNumber, std::uint16_t inThan)
{
	return static_cast<std::int16_t>(static_cast<std::uint16_t>(inNumber - inThan)) > 0;
}

} // namespace engine
