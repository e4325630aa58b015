#pragma once

// How long players wait until they put their masks on.
class GameModeMaskUtils
{
public:
	// Seconds.
	static int MaskWaitingTime();
};
