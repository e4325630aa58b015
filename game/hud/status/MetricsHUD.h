#pragma once

// Numbers on how the game runs, for those who build it.
// STAND-IN: nothing shows them yet.
class MetricsHUD
{
public:
	static inline float CommandDiff = 0.0f; // seconds since the last command that the server has answered
};
