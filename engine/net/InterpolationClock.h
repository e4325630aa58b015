#pragma once

#include "engine/net/BitStream.h"

#include <cstdint>

namespace engine
{

// A frame number travels as its lowest 16 bits; the reader knows roughly where it must be.
inline void WriteFrame(BitWriter& outPacket, int inFrame)
{
	outPacket.WriteBits(static_cast<std::uint32_t>(inFrame), 16);
}
inline int ReadFrame(BitReader& inPacket, int inNear)
{
	const auto distance = static_cast<std::int16_t>(inPacket.ReadBits(16) - static_cast<std::uint32_t>(inNear));
	return inNear + distance;
}

// Which server frame a client draws: a little behind the newest that came in, so that there is always a next one to
// move toward. It runs on the client's own clock, leans toward the server's, and never goes back.
class InterpolationClock
{
public:
	// How far behind: two packets' distance.
	static constexpr double DELAY = 4.0;

	void Reset() { *this = InterpolationClock(); }
	// The client's clock counts in frames, too.
	void HandleArrival(int inServerFrame);
	void Advance(double inFrames);
	// The client has stood still, and its clock with it: where the server is by now, the next packets tell.
	void HandleStall() { m_HasHeard = m_IsRunning = false; }

	double Drawn() const { return m_Drawn; }

private:
	bool m_HasHeard = false; // since it last stood still
	bool m_IsRunning = false;
	double m_Now = 0.0;   // the client's clock
	double m_Ahead = 0.0; // by which the server's frames lead it, on average
	double m_Drawn = 0.0;
};

} // namespace engine
