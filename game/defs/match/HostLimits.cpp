/*
 * Checks both inactivity timeouts before storing either, so a rejected pair leaves the previous
 * values in force.
 */
#include "game/defs/match/HostLimits.h"

#include <stdexcept>
#include <string>

bool InactivityLimits::AreValid(int inTolerance, int inWarning)
{
	constexpr int MIN_SECONDS = 4;
	// A warning of 4 with a tolerance of 5 passes, 20 with 20 fails.
	return inWarning >= MIN_SECONDS && inWarning < inTolerance;
}

void InactivityLimits::SetInactivityValues(int inTolerance, int inWarning)
{
	if (!AreValid(inTolerance, inWarning))
	{
		throw std::out_of_range("Invalid inactivity limits: warning after " + std::to_string(inWarning) +
		                        " s, disconnect after " + std::to_string(inTolerance) + " s");
	}
	s_InactivityTolerance = inTolerance;
	s_InactivityWarningTolerance = inWarning;
}
