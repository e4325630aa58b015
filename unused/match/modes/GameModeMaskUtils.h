#pragma once

// Delay until players put on their masks. Unused: `WeaponSelector` puts them on when the round begins.
class GameModeMaskUtils
{
public:
	// In seconds.
	static int MaskWaitingTime();
};
