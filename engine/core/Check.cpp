#include "engine/core/Check.h"

#include "engine/core/Log.h"

#include <csignal>
#include <cstdlib>
#include <execinfo.h>
#include <string>
#include <string_view>
#include <unistd.h>

#if defined(__SANITIZE_ADDRESS__)
// The sanitizer guesses where loaded libraries keep their thread-local storage, and crashes if the guess is wrong.
extern "C" const char* __asan_default_options()
{
	return "intercept_tls_get_addr=0";
}

// Leaks of the desktop's libraries and the software driver aren't ours.
extern "C" const char* __lsan_default_suppressions()
{
	return "leak:libdbus-1\nleak:swrast_dri\nleak:libgallium";
}
#endif

namespace engine
{

namespace
{

#ifdef NDEBUG
constinit bool g_Throws = true;
#else
constinit bool g_Throws = false;
#endif

void PrintStack()
{
	void* frames[64];
	::backtrace_symbols_fd(frames, ::backtrace(frames, 64), STDERR_FILENO);
}

// Uses only what is safe in a signal handler.
void HandleCrash(int inSignal)
{
	const std::string_view text =
	    "The program crashed here. `addr2line -Cfie PROGRAM ADDRESS` tells the line of PROGRAM(+ADDRESS), "
	    "unless PROGRAM is stripped:\n";
	const ssize_t written = ::write(STDERR_FILENO, text.data(), text.size());
	static_cast<void>(written);
	PrintStack();
	std::signal(inSignal, SIG_DFL);
	std::raise(inSignal);
}

} // namespace

void FailCheck(const char* inWhat, const char* inFile, int inLine)
{
	const std::string text = std::string(inWhat) + " (" + inFile + ":" + std::to_string(inLine) + ")";
	if (g_Throws)
	{
		throw CheckFailure(text);
	}
	Log::InternalError("A check failed: " + text);
	std::abort();
}

void ThrowFailedChecks()
{
	g_Throws = true;
}

void ReportCrashes()
{
	void* frame = nullptr;
	::backtrace(&frame, 1); // loads its library now, while that is still safe
#if !defined(__SANITIZE_ADDRESS__)
	for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL})
	{
		std::signal(signal, HandleCrash);
	}
#endif
	std::signal(SIGABRT, HandleCrash);
}

} // namespace engine
