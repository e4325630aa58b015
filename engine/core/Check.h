#pragma once

#include <stdexcept>

namespace engine
{

// A failed assertion: a bug. Debug builds abort instead, unless `ThrowFailedChecks` was called.
class CheckFailure : public std::logic_error
{
public:
	using std::logic_error::logic_error;
};

[[noreturn]] void FailCheck(const char* inWhat, const char* inFile, int inLine);

// An assertion: for bugs only, never for outside input. Aborts a debug build. In a release build it throws, which ends
// and logs the current callback, listener or task, and the match goes on.
inline void Check(bool inHolds, const char* inWhat, const char* inFile = __builtin_FILE(),
                  int inLine = __builtin_LINE())
{
	if (!inHolds) [[unlikely]]
	{
		FailCheck(inWhat, inFile, inLine);
	}
}

// From now on, failed checks throw in debug builds, too. For tests of what players would see.
void ThrowFailedChecks();

// From now on, a crash prints a stack trace.
void ReportCrashes();

} // namespace engine
