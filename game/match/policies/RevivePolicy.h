#pragma once

namespace MultiplayerDefs
{
enum class Side : int;
}

// Some characters bring their side back sooner.
class RevivePolicy
{
public:
	// By how much the wait for a new life is shorter, 0 to 1: the best of the side counts.
	static float MaxReviveModifier(MultiplayerDefs::Side inSide);
};
