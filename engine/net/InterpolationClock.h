#pragma once

#include "engine/net/BitStream.h"

#include <cstdint>

namespace engine
{

// Frame numbers are sent as their lowest 16 bits. The reader completes them from a frame nearby.
inline void WriteFrame(BitWriter& outPacket, int inFrame)
{
	outPacket.WriteBits(static_cast<std::uint32_t>(inFrame), 16);
}
inline int ReadFrame(BitReader& inPacket, int inNear)
{
	const auto distance = static_cast<std::int16_t>(inPacket.ReadBits(16) - static_cast<std::uint32_t>(inNear));
	return inNear + distance;
}

// Snapshot interpolation: chooses the server frame that a client displays. It lags a little behind the newest one
// received (interpolation buffer), so that there is always a next one to interpolate to. It runs on the client's own
// clock, which clock synchronization gradually adjusts to the server's, and never goes back.
class InterpolationClock
{
public:
	void Reset() { *this = InterpolationClock(); }
	// Both clocks count server frames.
	void HandleArrival(int inServerFrame);
	void Advance(double inFrames) { m_Now += inFrames; }
	// Call it for each picture, after its packets have arrived. Returns Drawn().
	double Draw();
	// The client has stalled, and its clock with it. The next packets tell where the server is by now.
	void HandleStall() { m_HasReceived = m_IsRunning = false; }

	double Drawn() const { return m_Drawn; }

private:
	// Interpolation delay in server frames: two packet intervals, and more while packets are late or get lost.
	static constexpr double MIN_DELAY = 2.0;
	static constexpr double MAX_DELAY = 6.0;

	void AdaptDelay();

	bool m_HasReceived = false; // a packet has arrived since the last stall
	bool m_IsRunning = false;
	double m_Now = 0.0;     // the client's clock, in frames
	double m_DrawnAt = 0.0; // m_Now of the last picture
	double m_Ahead = 0.0;   // average lead of the server's frames over m_Now
	double m_Delay = MIN_DELAY;
	int m_Newest = 0; // frame of the newest packet
	double m_Drawn = 0.0;
};

} // namespace engine
