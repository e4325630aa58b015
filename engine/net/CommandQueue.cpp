#include "engine/net/CommandQueue.h"

#include "engine/net/InterpolationClock.h"
#include "engine/net/WireValue.h"

#include <algorithm>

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
	outPacket.WriteBits(static_cast<std::uint32_t>(m_Unsent - 1), COUNT_BITS);
	int frame = 0;
	for (std::size_t i = m_Recent.size() - m_Unsent; i < m_Recent.size(); ++i)
	{
		const NetCommand& command = *m_Recent[i];
		const int step = command.ServerFrame() - frame;
		if (i == m_Recent.size() - m_Unsent)
		{
			outPacket.WriteBits(static_cast<std::uint32_t>(command.Number()), NUMBER_BITS);
			WriteFrame(outPacket, command.ServerFrame());
			frame = command.ServerFrame();
		}
		else
		{
			frame += std::clamp(step, 0, MAX_FRAME_STEP);
			outPacket.WriteBits(static_cast<std::uint32_t>(std::clamp(step, 0, MAX_FRAME_STEP)), FRAME_STEP_BITS);
		}
		WriteAll(command.InputObject(), outPacket);
	}
	m_Unsent = 0;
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
	constexpr std::size_t MAX_WAITING = 15;
	const std::size_t count = inPacket.ReadBits(COUNT_BITS) + 1;
	int number = static_cast<int>(inPacket.ReadBits(NUMBER_BITS));
	int frame = ReadFrame(inPacket, inServerFrame);
	for (std::size_t i = 0; i < count; ++i)
	{
		if (i > 0)
		{
			number = (number + 1) % NUMBERS;
			frame += static_cast<int>(inPacket.ReadBits(FRAME_STEP_BITS));
		}
		Pooled<NetCommand> command = Pooled<NetCommand>::Take(*NetTypes::Command());
		command->SetNumber(number);
		command->SetServerFrame(frame);
		ReadAll(command->InputObject(), inPacket);
		m_Waiting.PushBack() = std::move(command);
	}
	while (m_Waiting.Count() > MAX_WAITING)
	{
		TakeOldest();
	}
}

Pooled<NetCommand> CommandReceiver::TakeOldest()
{
	Pooled<NetCommand> oldest = std::move(m_Waiting.Front());
	m_Waiting.PopFront();
	return oldest;
}

std::array<Pooled<NetCommand>, 2> CommandReceiver::TakeDue()
{
	// Commands arrive in pairs, sometimes late. A few buffered ones keep the execution even.
	constexpr std::size_t ENOUGH_WAITING = 4;
	constexpr std::size_t ONE_PAIR_MORE = ENOUGH_WAITING + 2;
	// After a stall of this process, its late steps run in a burst and need one each of the commands that arrived
	// meanwhile. Executing two per step would use them up too early, and the entity would fall behind. So in a large
	// backlog, only the commands that arrive on top are hurried.
	const std::size_t waiting = m_Waiting.Count();
	m_OnTop = m_Left > ENOUGH_WAITING ? m_OnTop + waiting - m_Left : 0;
	const bool isHurried = waiting > ENOUGH_WAITING && (waiting <= ONE_PAIR_MORE || m_OnTop > 0);
	m_OnTop -= std::min<std::size_t>(m_OnTop, isHurried ? 1 : 0);
	// Token bucket against speed hacks: late commands may be made up for. The small surplus tolerates clients whose
	// clock runs fast.
	constexpr double ALLOWED_A_STEP = 1.02;
	constexpr double MAX_ALLOWANCE = 15.0;
	m_Allowance = std::min(m_Allowance + ALLOWED_A_STEP, MAX_ALLOWANCE);
	std::array<Pooled<NetCommand>, 2> due;
	const std::size_t wanted = isHurried ? 2 : std::min<std::size_t>(waiting, 1);
	const std::size_t count = std::min(wanted, static_cast<std::size_t>(m_Allowance));
	m_Allowance -= static_cast<double>(count);
	for (std::size_t i = 0; i < count; ++i)
	{
		due[i] = TakeOldest();
	}
	m_Left = m_Waiting.Count();
	return due;
}

bool CommandReceiver::HasResult()
{
	m_IsTurn = !m_IsTurn;
	return m_IsTurn && m_Executed;
}

void CommandReceiver::WriteResult(BitWriter& outPacket)
{
	outPacket.WriteBits(static_cast<std::uint32_t>(m_Executed->Number()), NUMBER_BITS);
	WriteAll(m_Executed->ResultObject(), outPacket);
	m_Executed = nullptr;
}

} // namespace engine
