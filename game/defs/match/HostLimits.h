#pragma once

// Timeouts of a match server for players that keep others waiting, in seconds. The backend may override these defaults.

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
	// Whether both are at least 4 seconds and the warning comes first.
	static bool AreValid(int inTolerance, int inWarning);
	// Throws a `std::out_of_range` if they aren't valid.
	static void SetInactivityValues(int inTolerance, int inWarning);

protected:
	static inline int s_InactivityTolerance = InactivityToleranceDefault;
	static inline int s_InactivityWarningTolerance = InactivityWarningDefault;
};
