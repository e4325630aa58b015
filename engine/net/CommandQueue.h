#pragma once

#include "engine/net/NetCommand.h"
#include "engine/net/RingQueue.h"

#include <array>
#include <deque>

namespace engine
{

class BitReader;
class BitWriter;

// Sends the commands of the client that controls an entity to its owner, and matches the results that come back.
class CommandSender
{
public:
	void Queue(const Pooled<NetCommand>& inCommand);
	bool HasUnsent() const { return m_Unsent > 0; }
	// Writes the unsent commands, after those of the previous packet in case that one got lost.
	void Write(BitWriter& outPacket);
	// Returns the command with its result filled in, or nullptr if it is too old.
	Pooled<NetCommand> ReadResult(BitReader& inPacket);

private:
	std::deque<Pooled<NetCommand>> m_Recent;
	std::size_t m_Unsent = 0;
	std::size_t m_Repeated = 0; // written to the previous packet
	int m_NextNumber = 0;
};

// The owner's end: a jitter buffer that hands out about one command per simulation step, so that a speed hack gains
// nothing.
class CommandReceiver
{
public:
	// Drops the oldest commands if too many wait. Frame numbers are decoded relative to inServerFrame.
	void Read(BitReader& inPacket, int inServerFrame);
	// After a stall of this process that it won't make up for: the commands that arrived meanwhile are hurried.
	void HandleStall();
	// Returns the commands for one step: usually one, or two while the buffer is overfull; unused places are empty. All
	// are empty if no command has arrived, or if the client has sent more than one per step for long (speed hack).
	std::array<Pooled<NetCommand>, 2> TakeDue();

	void SetExecuted(const Pooled<NetCommand>& inCommand) { m_Executed = inCommand; }
	// Whether this packet should carry the latest result. At most every fourth one does, because the result only tells
	// the client how far the server has got.
	bool HasResult();
	void WriteResult(BitWriter& outPacket);

private:
	static constexpr std::size_t MAX_WAITING = 15;

	bool IsRepeated(int inNumber) const;
	Pooled<NetCommand> TakeOldest();
	void UpdateSurplus();

	RingQueue<Pooled<NetCommand>> m_Waiting;
	Pooled<NetCommand> m_Executed;
	int m_Newest = -1;         // number of the newest command received
	std::size_t m_Surplus = 0; // commands that the buffer can do without
	std::size_t m_Fewest = 0;  // left in the buffer after any of the watched steps
	int m_WatchedSteps = 0;
	int m_PacketsUntilResult = 0;
	double m_Allowance = 0.0; // token bucket: commands that may still be executed
};

} // namespace engine
