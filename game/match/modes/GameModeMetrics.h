#pragma once

#include <string>

class GameModeBase;

// Tells analytics how the match goes, by what names this match and its present round.
class GameModeMetrics
{
public:
	// On the server, at each change of the match's state.
	static void UpdateMetrics(const GameModeBase& inMode);

	static std::string MatchID();
	static std::string RoundID();
};
