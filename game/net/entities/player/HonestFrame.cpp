#include "game/net/entities/player/HonestFrame.h"

#include "engine/core/Time.h"
#include "engine/net/Network.h"

#include <algorithm>

int OldestHonestFrame(ClientWord inWord, double inPing)
{
	// The client takes part in measuring its line, and a changed one makes that as long as it likes. Who runs gains
	// more by that than who aims.
	constexpr double LONGEST_WAYS_OF_COMMANDS = 0.5;
	constexpr double LONGEST_WAYS_OF_SHOTS = 0.8;
	// A client draws four frames late, gathers two, and hears of a loss another few later.
	constexpr int FRAMES_UNTIL_SEEN = 12;

	const bool isShot = inWord == ClientWord::Shot;
	// Twice, for what got lost goes once more.
	const double ways = std::min(2.0 * inPing, isShot ? LONGEST_WAYS_OF_SHOTS : LONGEST_WAYS_OF_COMMANDS);
	const int frames = static_cast<int>(ways / engine::Time::SERVER_FRAME) + (isShot ? FRAMES_UNTIL_SEEN : 0);
	return std::max(engine::Network::ServerFrame() - frames, 0);
}
