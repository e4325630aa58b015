#pragma once

namespace MultiplayerDefs
{
enum class Side : int;
}

// Passive ability of some characters: faster respawns for their side.
class RevivePolicy
{
public:
	// Reduction of the respawn delay, 0 to 1. Only the highest value of the side counts.
	static float MaxReviveModifier(MultiplayerDefs::Side inSide);
	// Returns the time between death and respawn.
	static float SecondsOfRespawn(MultiplayerDefs::Side inSide);
};
