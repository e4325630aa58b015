#pragma once

#include <string>

class GameModeBase;

// Analytics events for the match and its rounds, with the IDs of the current ones.
class GameModeMetrics
{
public:
	// Call it on the server whenever the state of the match changes.
	static void UpdateMetrics(const GameModeBase& inMode);

	static std::string MatchID();
	static std::string RoundID();
};
