#pragma once

// The party that a player gathers before a match.
class PrelobbyManagerRest
{
public:
	// The party does not go on together.
	static void MatchMakingCanceled() {}
};
