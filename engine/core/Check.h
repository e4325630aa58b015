#pragma once

#include <stdexcept>

namespace engine
{

// A mistake of our own: the program is not as its author thought. Thrown by release builds only.
class CheckFailure : public std::logic_error
{
public:
	using std::logic_error::logic_error;
};

[[noreturn]] void FailCheck(const char* inWhat, const char* inFile, int inLine);

// For what can only be untrue through our own mistake; never for what comes from outside. Stops a debug build where it
// stands. In a release build it ends the running callback, listener or task, which is logged, and the match goes on.
inline void Check(bool inHolds, const char* inWhat, const char* inFile = __builtin_FILE(),
                  int inLine = __builtin_LINE())
{
	if (!inHolds) [[unlikely]]
	{
		FailCheck(inWhat, inFile, inLine);
	}
}

// From now on a crash of the process prints where it happened.
void ReportCrashes();

} // namespace engine
