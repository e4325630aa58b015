#pragma once

// Delay until players put on their masks.
class GameModeMaskUtils
{
public:
	// In seconds.
	static int MaskWaitingTime();
};
