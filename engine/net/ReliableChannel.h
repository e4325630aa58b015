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

// Reliable ordered channel: messages arrive complete and in order despite packet loss. Long messages are split into
// fragments and reassembled. The link reports which packets have arrived; lost fragments are resent (retransmission).
class ReliableChannel
{
public:
	static constexpr std::size_t MAX_MESSAGE_BYTES = 256 * 1024;

	// Returns the number of the message's last fragment.
	std::uint32_t Send(const BitWriter& inMessage);
	// Whether the peer has received this message and all before it.
	bool IsDelivered(std::uint32_t inNumber) const { return inNumber < m_FirstOpen; }
	bool IsIdle() const { return m_Open.IsEmpty(); }
	bool HasUnsent() const { return m_WaitingCount > 0; }
	// Whether so much is queued that it will take seconds.
	bool IsCongested() const { return m_Open.Count() > WINDOW; }
	// Whether the peer receives nothing any more, or far too slowly.
	bool HasOverflowed() const { return m_Open.Count() > MAX_OPEN; }

	// Writes waiting fragments, up to inMaxBytes, and returns their numbers in outNumbers. On a lossy connection, it
	// repeats short ones in the next packet. Otherwise all later messages would wait for the retransmission.
	void Write(BitWriter& outPacket, int inMaxBytes, bool inIsLossy, std::vector<std::uint32_t>& outNumbers);
	void HandleArrived(std::uint32_t inNumber);
	void HandleLost(std::uint32_t inNumber);

	void Read(BitReader& inPacket);
	// Returns the next complete message, in order. Valid until the next call.
	std::optional<std::span<const std::uint8_t>> Next();

private:
	static constexpr std::size_t FRAGMENT_BYTES = 900;
	static constexpr int NUMBER_BITS = 10;
	static constexpr std::uint32_t WINDOW = 256;    // fragments in flight
	static constexpr std::uint32_t MAX_OPEN = 4096; // fragments: some megabytes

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
		bool IsToRepeat = false; // in the next packet
	};

	Fragment& Incoming(std::uint32_t inAhead);

	RingQueue<Fragment> m_Open; // from the first fragment not yet acknowledged
	std::uint32_t m_FirstOpen = 0;
	int m_WaitingCount = 0;

	// From the next expected fragment on. Those not yet received are `Waiting`.
	RingQueue<Fragment> m_Incoming;
	std::uint32_t m_NextIncoming = 0;
	std::vector<std::uint8_t> m_Message; // the part received so far
	bool m_IsMessageWhole = false;
};

// Unreliable channel: each message is sent redundantly in several packets, and duplicates are filtered out.
class UnreliableChannel
{
public:
	// Drops the message if too many are queued.
	void Send(const BitWriter& inMessage);
	bool HasUnsent() const;

	void Write(BitWriter& outPacket, int inMaxBytes);

	// ReadNumber returns the number in front of each message, or std::nullopt at the end of the list. TakeNumber
	// returns false for a duplicate.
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
	std::uint64_t m_Taken = 0; // duplicate filter: a bit per recent number
};

} // namespace engine
