#include "engine/net/ReliableChannel.h"

#include "engine/net/BitStream.h"
#include "engine/net/Network.h"

#include <algorithm>
#include <utility>

namespace engine
{

namespace
{

constexpr int SHORT_SIZE_BITS = 6;
constexpr int LONG_SIZE_BITS = 10;

} // namespace

std::uint32_t ReliableChannel::Send(const BitWriter& inMessage)
{
	const std::span<const std::uint8_t> bytes = inMessage.Bytes();
	if (bytes.size() > MAX_MESSAGE_BYTES)
	{
		throw NetError("a message of " + std::to_string(bytes.size()) + " bytes is too long to be sent");
	}
	std::size_t start = 0;
	do
	{
		const std::size_t end = std::min(bytes.size(), start + FRAGMENT_BYTES);
		Fragment& fragment = m_Open.PushBack();
		fragment.Bytes.assign(bytes.begin() + static_cast<std::ptrdiff_t>(start),
		                      bytes.begin() + static_cast<std::ptrdiff_t>(end));
		fragment.IsLast = end == bytes.size();
		fragment.State = DeliveryState::Waiting;
		fragment.IsToRepeat = false;
		++m_WaitingCount;
		start = end;
	} while (start < bytes.size());
	return m_FirstOpen + static_cast<std::uint32_t>(m_Open.Count()) - 1;
}

void ReliableChannel::Write(BitWriter& outPacket, int inMaxBytes, bool inIsLossy,
                            std::vector<std::uint32_t>& outNumbers)
{
	int left = inMaxBytes;
	std::optional<std::uint32_t> previous;
	for (std::uint32_t i = 0; i < std::min<std::size_t>(m_Open.Count(), WINDOW); ++i)
	{
		Fragment& fragment = m_Open[i];
		const bool isWaiting = fragment.State == DeliveryState::Waiting;
		const bool isRepeated = std::exchange(fragment.IsToRepeat, false) && fragment.State == DeliveryState::InFlight;
		if (!isWaiting && !isRepeated)
		{
			continue;
		}
		left -= static_cast<int>(fragment.Bytes.size()) + 3;
		if (left < 0)
		{
			break;
		}
		const std::uint32_t number = m_FirstOpen + i;
		const bool followsPrevious = previous && number == *previous + 1;
		outPacket.WriteBool(true);
		outPacket.WriteBool(followsPrevious);
		if (!followsPrevious)
		{
			outPacket.WriteBits(number, NUMBER_BITS);
		}
		outPacket.WriteBool(fragment.IsLast);
		const bool isShort = fragment.Bytes.size() < (1 << SHORT_SIZE_BITS);
		outPacket.WriteBool(isShort);
		outPacket.WriteBits(static_cast<std::uint32_t>(fragment.Bytes.size()),
		                    isShort ? SHORT_SIZE_BITS : LONG_SIZE_BITS);
		outPacket.WriteRun(fragment.Bytes, static_cast<int>(fragment.Bytes.size()) * 8);
		fragment.State = DeliveryState::InFlight;
		fragment.IsToRepeat = isWaiting && isShort && inIsLossy;
		m_WaitingCount -= isWaiting ? 1 : 0;
		outNumbers.push_back(number);
		previous = number;
	}
	outPacket.WriteBool(false);
}

void ReliableChannel::HandleArrived(std::uint32_t inNumber)
{
	if (inNumber < m_FirstOpen)
	{
		return;
	}
	if (std::exchange(m_Open[inNumber - m_FirstOpen].State, DeliveryState::Arrived) == DeliveryState::Waiting)
	{
		--m_WaitingCount;
	}
	while (!m_Open.IsEmpty() && m_Open.Front().State == DeliveryState::Arrived)
	{
		m_Open.PopFront();
		++m_FirstOpen;
	}
}

void ReliableChannel::HandleLost(std::uint32_t inNumber)
{
	if (inNumber >= m_FirstOpen && m_Open[inNumber - m_FirstOpen].State == DeliveryState::InFlight)
	{
		m_Open[inNumber - m_FirstOpen].State = DeliveryState::Waiting;
		++m_WaitingCount;
	}
}

void ReliableChannel::Read(BitReader& inPacket)
{
	constexpr std::uint32_t NUMBERS = 1u << NUMBER_BITS;
	std::uint32_t ahead = 0; // distance from the next expected fragment
	bool hasPrevious = false;
	while (inPacket.ReadBool())
	{
		const bool followsPrevious = inPacket.ReadBool();
		if (followsPrevious && !hasPrevious)
		{
			throw PacketError("the first fragment of a packet has no number");
		}
		ahead = (followsPrevious ? ahead + 1 : inPacket.ReadBits(NUMBER_BITS) - m_NextIncoming) % NUMBERS;
		hasPrevious = true;
		const bool isLast = inPacket.ReadBool();
		const std::size_t size = inPacket.ReadBits(inPacket.ReadBool() ? SHORT_SIZE_BITS : LONG_SIZE_BITS);
		if (size > FRAGMENT_BYTES || size * 8 > inPacket.BitsLeft())
		{
			throw PacketError("a fragment is longer than its packet");
		}
		if (ahead >= WINDOW && ahead < NUMBERS / 2)
		{
			throw PacketError("a fragment is beyond the receive window");
		}
		// An earlier one is a duplicate: its packet only seemed lost.
		Fragment known;
		Fragment& fragment = ahead < WINDOW ? Incoming(ahead) : known;
		fragment.Bytes.resize(size);
		inPacket.ReadRun(fragment.Bytes);
		fragment.IsLast = isLast;
		fragment.State = DeliveryState::Arrived;
	}
}

ReliableChannel::Fragment& ReliableChannel::Incoming(std::uint32_t inAhead)
{
	while (m_Incoming.Count() <= inAhead)
	{
		m_Incoming.PushBack().State = DeliveryState::Waiting;
	}
	return m_Incoming[inAhead];
}

std::optional<std::span<const std::uint8_t>> ReliableChannel::Next()
{
	if (std::exchange(m_IsMessageWhole, false))
	{
		m_Message.clear();
	}
	while (!m_IsMessageWhole && !m_Incoming.IsEmpty() && m_Incoming.Front().State == DeliveryState::Arrived)
	{
		const Fragment& fragment = m_Incoming.Front();
		if (m_Message.size() + fragment.Bytes.size() > MAX_MESSAGE_BYTES)
		{
			throw PacketError("a message is too long");
		}
		m_Message.insert(m_Message.end(), fragment.Bytes.begin(), fragment.Bytes.end());
		m_IsMessageWhole = fragment.IsLast;
		m_Incoming.PopFront();
		++m_NextIncoming;
	}
	return m_IsMessageWhole ? std::optional<std::span<const std::uint8_t>>(m_Message) : std::nullopt;
}

void UnreliableChannel::Send(const BitWriter& inMessage)
{
	if (m_Waiting.size() < MAX_WAITING)
	{
		const std::span<const std::uint8_t> bytes = inMessage.Bytes();
		m_Waiting.push_back({m_NextNumber, TIMES, {bytes.begin(), bytes.end()}, inMessage.BitCount()});
		m_NextNumber = (m_NextNumber + 1) % (1 << NUMBER_BITS);
	}
}

bool UnreliableChannel::HasUnsent() const
{
	return !m_Waiting.empty() && m_Waiting.back().TimesLeft == TIMES;
}

void UnreliableChannel::Write(BitWriter& outPacket, int inMaxBytes)
{
	int left = inMaxBytes;
	for (Waiting& message : m_Waiting)
	{
		left -= static_cast<int>(message.Bytes.size()) + 2;
		if (left < 0)
		{
			break;
		}
		outPacket.WriteBool(true);
		outPacket.WriteBits(static_cast<std::uint32_t>(message.Number), NUMBER_BITS);
		outPacket.WriteRun(message.Bytes, message.Bits);
		--message.TimesLeft;
	}
	outPacket.WriteBool(false);
	std::erase_if(m_Waiting, [](const Waiting& inMessage) { return inMessage.TimesLeft == 0; });
}

std::optional<int> UnreliableChannel::ReadNumber(BitReader& inPacket)
{
	return inPacket.ReadBool() ? std::optional(static_cast<int>(inPacket.ReadBits(NUMBER_BITS))) : std::nullopt;
}

bool UnreliableChannel::TakeNumber(int inNumber)
{
	constexpr int NUMBERS = 1 << NUMBER_BITS;
	const int ahead = m_Newest < 0 ? 1 : (inNumber - m_Newest + NUMBERS) % NUMBERS;
	if (ahead > 0 && ahead < NUMBERS / 2)
	{
		m_Taken = ahead < 64 ? m_Taken << ahead | 1 : 1;
		m_Newest = inNumber;
		return true;
	}
	const int behind = (NUMBERS - ahead) % NUMBERS;
	const std::uint64_t bit = behind < 64 ? std::uint64_t(1) << behind : 0;
	const bool isNew = bit != 0 && (m_Taken & bit) == 0;
	m_Taken |= bit;
	return isNew;
}

} // namespace engine
