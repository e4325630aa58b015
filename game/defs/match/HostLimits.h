#pragma once

// How long a host's players may let others wait. The backend may tell other values than the game's own. Seconds.

class LobbyLimits
{
public:
	static float TimeoutTime() { return s_TimeoutTime; }
	static void SetTimeoutTime(float inSeconds) { s_TimeoutTime = inSeconds; }

protected:
	static inline float s_TimeoutTime = 35.0f;
};

class InactivityLimits
{
public:
	static constexpr int InactivityToleranceDefault = 30;
	static constexpr int InactivityWarningDefault = 20;

	static int InactivityTolerance() { return s_InactivityTolerance; }
	static int InactivityWarningTolerance() { return s_InactivityWarningTolerance; }
	// Both at least 4, and the warning first.
	static bool AreValid(int inTolerance, int inWarning);
	// Throws when they are not.
	static void SetInactivityValues(int inTolerance, int inWarning);

protected:
	static inline int s_InactivityTolerance = InactivityToleranceDefault;
	static inline int s_InactivityWarningTolerance = InactivityWarningDefault;
};
