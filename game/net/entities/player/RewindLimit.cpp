#include "game/net/entities/player/RewindLimit.h"

#include "engine/core/Time.h"
#include "engine/net/Network.h"

#include <algorithm>

int OldestRewindFrame(FrameSource inSource, double inPing)
{
	// The client takes part in measuring its line, and a changed one makes that as long as it likes. Who runs gains
	// more by that than who aims.
	constexpr double MAX_COMMAND_DELAYS = 0.5;
	constexpr double MAX_SHOT_DELAYS = 0.8;
	// A client draws four frames late, gathers two, and hears of a loss another few later.
	constexpr int FRAMES_UNTIL_SEEN = 12;

	const bool isShot = inSource == FrameSource::Shot;
	// Twice, for what got lost goes once more.
	const double ways = std::min(2.0 * inPing, isShot ? MAX_SHOT_DELAYS : MAX_COMMAND_DELAYS);
	const int frames = static_cast<int>(ways / engine::Time::SERVER_FRAME) + (isShot ? FRAMES_UNTIL_SEEN : 0);
	return std::max(engine::Network::ServerFrame() - frames, 0);
}
