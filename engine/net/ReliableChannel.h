#pragma once

#include "engine/net/RingQueue.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace engine
{

class BitReader;
class BitWriter;

// Messages that all arrive, whole and in order, although the packets that carry them may get lost. Long ones travel in
// parts. The link tells what became of each packet.
class ReliableChannel
{
public:
	static constexpr std::size_t MAX_MESSAGE_BYTES = 256 * 1024;

	// Gives the number of the message's last part.
	std::uint32_t Send(const BitWriter& inMessage);
	// The other end has taken this message and all before it.
	bool IsDelivered(std::uint32_t inNumber) const { return inNumber < m_FirstOpen; }
	bool IsIdle() const { return m_Open.IsEmpty(); }
	bool HasUnsent() const { return m_WaitingCount > 0; }
	// So much waits that it will take seconds.
	bool IsCongested() const { return m_Open.Count() > WINDOW; }
	// The other end takes nothing any more, or far too slowly.
	bool HasOverflowed() const { return m_Open.Count() > MAX_OPEN; }

	// Writes what waits, up to so many bytes, and tells which parts went in.
	void Write(BitWriter& outPacket, int inMaxBytes, std::vector<std::uint32_t>& outNumbers);
	void HandleArrived(std::uint32_t inNumber);
	void HandleLost(std::uint32_t inNumber);

	void Read(BitReader& inPacket);
	// The next whole message, in order. Good until the next call.
	std::optional<std::span<const std::uint8_t>> Next();

private:
	static constexpr std::size_t FRAGMENT_BYTES = 900;
	static constexpr int NUMBER_BITS = 10;
	static constexpr std::uint32_t WINDOW = 256;    // parts on their way at once
	static constexpr std::uint32_t MAX_OPEN = 4096; // parts: some megabytes

	enum class DeliveryState : std::uint8_t
	{
		Waiting,
		InFlight,
		Arrived
	};

	struct Fragment
	{
		std::vector<std::uint8_t> Bytes;
		bool IsLast = false;
		DeliveryState State = DeliveryState::Waiting;
	};

	Fragment& Incoming(std::uint32_t inAhead);

	RingQueue<Fragment> m_Open; // from the first that has not arrived
	std::uint32_t m_FirstOpen = 0;
	int m_WaitingCount = 0;

	// From the next expected one on; those that have not come yet are waiting.
	RingQueue<Fragment> m_Incoming;
	std::uint32_t m_NextIncoming = 0;
	std::vector<std::uint8_t> m_Message; // as far as it has come
	bool m_IsMessageWhole = false;
};

// Unreliable messages: each goes out in a few packets, and is taken once.
class UnreliableChannel
{
public:
	// Too many at once are dropped.
	void Send(const BitWriter& inMessage);
	bool HasUnsent() const;

	void Write(BitWriter& outPacket, int inMaxBytes);

	// What stands in front of each message. None at the end of the list; false for one that came already.
	static std::optional<int> ReadNumber(BitReader& inPacket);
	bool TakeNumber(int inNumber);

private:
	static constexpr int TIMES = 3;
	static constexpr std::size_t MAX_WAITING = 48;
	static constexpr int NUMBER_BITS = 8;

	struct Waiting
	{
		int Number;
		int TimesLeft;
		std::vector<std::uint8_t> Bytes;
		int Bits;
	};

	std::vector<Waiting> m_Waiting;
	int m_NextNumber = 0;

	int m_Newest = -1;
	std::uint64_t m_Taken = 0; // a bit for each of the latest numbers
};

} // namespace engine
