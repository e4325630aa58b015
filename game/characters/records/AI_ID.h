#pragma once

#include "game/defs/match/TeamAIDefs.h"

#include <string>

// ID of a brain, unique in this process.
class AI_ID
{
public:
	explicit AI_ID(TeamAIDefs::Side inSide) : Side(inSide) {}

	int ID = ++UNIQUE_ID;
	TeamAIDefs::Side Side;

	std::string ToString() const; // "[7|Team1]"

private:
	static inline int UNIQUE_ID = 0;
};
