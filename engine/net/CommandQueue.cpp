#include "engine/net/CommandQueue.h"

#include "engine/net/InterpolationClock.h"
#include "engine/net/Network.h"
#include "engine/net/WireValue.h"

#include <algorithm>
#include <utility>

namespace engine
{

namespace
{

constexpr int NUMBER_BITS = 8;
constexpr int NUMBERS = 1 << NUMBER_BITS;
constexpr int COUNT_BITS = 3;
constexpr std::size_t MAX_PER_PACKET = 1 << COUNT_BITS;
constexpr int FRAME_STEP_BITS = 4;
constexpr int MAX_FRAME_STEP = (1 << FRAME_STEP_BITS) - 1;

} // namespace

void CommandSender::Queue(const Pooled<NetCommand>& inCommand)
{
	constexpr std::size_t MAX_RECENT = 64;
	inCommand->SetNumber(m_NextNumber);
	m_NextNumber = (m_NextNumber + 1) % NUMBERS;
	m_Recent.push_back(inCommand);
	if (m_Recent.size() > MAX_RECENT)
	{
		m_Recent.pop_front();
	}
	m_Unsent = std::min(m_Unsent + 1, MAX_PER_PACKET);
}

void CommandSender::Write(BitWriter& outPacket)
{
	const std::size_t count = std::min({m_Repeated + m_Unsent, m_Recent.size(), MAX_PER_PACKET});
	const std::size_t first = m_Recent.size() - count;
	int frame = m_Recent[first]->ServerFrame();
	outPacket.WriteBits(static_cast<std::uint32_t>(count - 1), COUNT_BITS);
	outPacket.WriteBits(static_cast<std::uint32_t>(m_Recent[first]->Number()), NUMBER_BITS);
	WriteFrame(outPacket, frame);
	for (std::size_t i = first; i < m_Recent.size(); ++i)
	{
		if (i > first)
		{
			const int step = std::clamp(m_Recent[i]->ServerFrame() - frame, 0, MAX_FRAME_STEP);
			outPacket.WriteBits(static_cast<std::uint32_t>(step), FRAME_STEP_BITS);
			frame += step;
		}
		WriteAll(m_Recent[i]->InputObject(), outPacket);
	}
	m_Repeated = std::exchange(m_Unsent, 0);
}

Pooled<NetCommand> CommandSender::ReadResult(BitReader& inPacket)
{
	const int number = static_cast<int>(inPacket.ReadBits(NUMBER_BITS));
	const auto found = std::find_if(m_Recent.rbegin(), m_Recent.rend(),
	                                [&](const Pooled<NetCommand>& inCommand) { return inCommand->Number() == number; });
	if (found == m_Recent.rend())
	{
		ReadAll(Pooled<NetCommand>::Take(*NetTypes::Command())->ResultObject(), inPacket);
		return nullptr;
	}
	ReadAll((*found)->ResultObject(), inPacket);
	return *found;
}

void CommandReceiver::Read(BitReader& inPacket, int inServerFrame)
{
	const std::size_t count = inPacket.ReadBits(COUNT_BITS) + 1;
	int number = static_cast<int>(inPacket.ReadBits(NUMBER_BITS));
	int frame = ReadFrame(inPacket, inServerFrame);
	Pooled<NetCommand> command; // a repeated one is overwritten by the next
	for (std::size_t i = 0; i < count; ++i)
	{
		if (i > 0)
		{
			number = (number + 1) % NUMBERS;
			frame += static_cast<int>(inPacket.ReadBits(FRAME_STEP_BITS));
		}
		if (!command)
		{
			command = Pooled<NetCommand>::Take(*NetTypes::Command());
		}
		command->SetNumber(number);
		command->SetServerFrame(frame);
		ReadAll(command->InputObject(), inPacket);
		if (!IsRepeated(number))
		{
			m_Newest = number;
			m_Waiting.PushBack() = std::move(command);
		}
	}
	while (m_Waiting.Count() > MAX_WAITING)
	{
		TakeOldest();
	}
}

// Packets arrive in order, so only the latest commands can be repeated ones. All other numbers are new: a client that
// has lost control and regained it counts from 0 again.
bool CommandReceiver::IsRepeated(int inNumber) const
{
	const int behind = (m_Newest - inNumber + NUMBERS) % NUMBERS;
	return m_Newest >= 0 && behind < static_cast<int>(MAX_PER_PACKET);
}

Pooled<NetCommand> CommandReceiver::TakeOldest()
{
	Pooled<NetCommand> oldest = std::move(m_Waiting.Front());
	m_Waiting.PopFront();
	return oldest;
}

void CommandReceiver::HandleStall()
{
	m_Surplus = MAX_WAITING;
	m_Allowance = MAX_WAITING;
}

std::array<Pooled<NetCommand>, 2> CommandReceiver::TakeDue()
{
	// Token bucket against speed hacks: late commands may be made up for. The small surplus tolerates clients whose
	// clock runs fast.
	constexpr double ALLOWED_A_STEP = 1.02;
	m_Allowance = std::min<double>(m_Allowance + ALLOWED_A_STEP, MAX_WAITING);
	const std::size_t wanted = std::min<std::size_t>(m_Surplus > 0 ? 2 : 1, m_Waiting.Count());
	const std::size_t count = std::min(wanted, static_cast<std::size_t>(m_Allowance));
	m_Allowance -= static_cast<double>(count);
	std::array<Pooled<NetCommand>, 2> due;
	for (std::size_t i = 0; i < count; ++i)
	{
		due[i] = TakeOldest();
	}
	m_Surplus -= count > 1 ? 1 : 0;
	UpdateSurplus();
	return due;
}

// The connection's jitter decides how many commands the buffer needs. Those that were left after each step of the last
// second only add latency.
void CommandReceiver::UpdateSurplus()
{
	m_Fewest = m_WatchedSteps == 0 ? m_Waiting.Count() : std::min(m_Fewest, m_Waiting.Count());
	m_WatchedSteps = (m_WatchedSteps + 1) % Network::STEPS_PER_SECOND;
	if (m_WatchedSteps == 0)
	{
		m_Surplus = m_Fewest;
	}
}

bool CommandReceiver::HasResult()
{
	constexpr int PACKETS_PER_RESULT = 4;
	m_PacketsUntilResult = (m_PacketsUntilResult + PACKETS_PER_RESULT - 1) % PACKETS_PER_RESULT;
	return m_PacketsUntilResult == 0 && m_Executed;
}

void CommandReceiver::WriteResult(BitWriter& outPacket)
{
	outPacket.WriteBits(static_cast<std::uint32_t>(m_Executed->Number()), NUMBER_BITS);
	WriteAll(m_Executed->ResultObject(), outPacket);
	m_Executed = nullptr;
}

} // namespace engine
