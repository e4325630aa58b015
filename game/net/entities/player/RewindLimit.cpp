#include "game/net/entities/player/RewindLimit.h"

#include "engine/core/Time.h"
#include "engine/net/Network.h"

#include <algorithm>

int OldestRewindFrame(FrameSource inSource, double inPing)
{
	// The client takes part in the measurement of its ping, and a modified one can inflate it at will. Cheaters gain
	// more from that when running than when aiming, so commands have the lower limit.
	constexpr double MAX_COMMAND_DELAYS = 0.5;
	constexpr double MAX_SHOT_DELAYS = 0.8;
	// A client renders two to six frames late, and notices a lost packet a few frames later.
	constexpr int FRAMES_UNTIL_SEEN = 12;

	const bool isShot = inSource == FrameSource::Shot;
	// Twice, because lost messages are sent again.
	const double ways = std::min(2.0 * inPing, isShot ? MAX_SHOT_DELAYS : MAX_COMMAND_DELAYS);
	const int frames = static_cast<int>(ways / engine::Time::SERVER_FRAME) + (isShot ? FRAMES_UNTIL_SEEN : 0);
	return std::max(engine::Network::ServerFrame() - frames, 0);
}
