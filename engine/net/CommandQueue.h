#pragma once

#include "engine/net/NetCommand.h"
#include "engine/net/RingQueue.h"

#include <array>
#include <deque>

namespace engine
{

class BitReader;
class BitWriter;

// The commands for one entity, on the client that controls it.
class CommandSender
{
public:
	void Queue(const Pooled<NetCommand>& inCommand);
	bool HasUnsent() const { return m_Unsent > 0; }
	// Those that no packet has taken yet. A lost one is not repeated: the next comes sooner.
	void Write(BitWriter& outPacket);
	// The command that this answer belongs to, with the result filled in; none when it is too old.
	Pooled<NetCommand> ReadResult(BitReader& inPacket);

private:
	std::deque<Pooled<NetCommand>> m_Recent;
	std::size_t m_Unsent = 0;
	int m_NextNumber = 0;
};

// The same on the entity's owner.
class CommandReceiver
{
public:
	// Too many at once push out the oldest. Their frames are near the present one.
	void Read(BitReader& inPacket, int inServerFrame);
	// The commands of one step: one, or two while too many wait and more come on top; the other places are empty. None
	// when none came, or when the client sends more than one a step for long: it would only make its entity fast.
	std::array<Pooled<NetCommand>, 2> TakeDue();

	void SetExecuted(const Pooled<NetCommand>& inCommand) { m_Executed = inCommand; }
	// The latest, in every second packet: it only tells the client how far the server is.
	bool HasResult();
	void WriteResult(BitWriter& outPacket);

private:
	Pooled<NetCommand> TakeOldest();

	RingQueue<Pooled<NetCommand>> m_Waiting;
	Pooled<NetCommand> m_Executed;
	std::size_t m_Left = 0;  // waiting after the last step
	std::size_t m_OnTop = 0; // that came while too many waited already
	bool m_IsTurn = false;
	double m_Allowance = 0.0; // commands that it may still execute
};

} // namespace engine
