#include "game/defs/match/HostLimits.h"

#include <stdexcept>
#include <string>

void InactivityLimits::SetInactivityValues(int inTolerance, int inWarning)
{
	constexpr int LEAST_SECONDS = 4;
	if (inTolerance < LEAST_SECONDS || inWarning < LEAST_SECONDS || inWarning >= inTolerance)
	{
		throw std::out_of_range("Players cannot be warned after " + std::to_string(inWarning) +
		                        " s and sent away after " + std::to_string(inTolerance) + " s");
	}
	s_InactivityTolerance = inTolerance;
	s_InactivityWarningTolerance = inWarning;
}
