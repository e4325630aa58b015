// Code coverage without a special build. tools/never-run preloads this library: it sets a breakpoint on every statement
// of game/, and removes each at its first hit.
#include <algorithm>
#include <csignal>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <vector>

#include <fcntl.h>
#include <link.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <ucontext.h>
#include <unistd.h>

namespace
{

constexpr std::uint8_t BREAKPOINT = 0xCC;

const std::uint64_t* g_Begin = nullptr; // sorted addresses of the statements, relative to the program
const std::uint64_t* g_End = nullptr;
std::uint8_t* g_Hits = nullptr;   // one for each statement, shared by all processes
std::vector<std::uint8_t> g_Code; // first byte of each statement
std::uintptr_t g_Program = 0;

template <class Type>
Type* Map(const char* inVariable, int inProtection, std::size_t& outSize)
{
	const int file = open(std::getenv(inVariable), inProtection == PROT_READ ? O_RDONLY : O_RDWR);
	struct stat status = {};
	if (file < 0 || fstat(file, &status) != 0)
	{
		std::abort();
	}
	outSize = static_cast<std::size_t>(status.st_size);
	void* memory = mmap(nullptr, outSize, inProtection, MAP_SHARED, file, 0);
	close(file);
	return static_cast<Type*>(memory);
}

void HandleBreakpoint(int, siginfo_t*, void* inContext)
{
	greg_t& next = static_cast<ucontext_t*>(inContext)->uc_mcontext.gregs[REG_RIP];
	const std::uintptr_t address = static_cast<std::uintptr_t>(next) - 1;
	const std::uint64_t* statement = std::lower_bound(g_Begin, g_End, address - g_Program);
	if (statement == g_End || *statement != address - g_Program)
	{
		std::signal(SIGTRAP, SIG_DFL);
		return;
	}
	g_Hits[statement - g_Begin] = 1;
	*reinterpret_cast<volatile std::uint8_t*>(address) = g_Code[static_cast<std::size_t>(statement - g_Begin)];
	next = static_cast<greg_t>(address);
}

[[gnu::constructor]] void SetBreakpoints()
{
	char program[4096] = {};
	const char* wanted = std::getenv("NEVER_RUN_PROGRAM");
	if (readlink("/proc/self/exe", program, sizeof(program) - 1) < 0 || wanted == nullptr ||
	    std::strcmp(program, wanted) != 0)
	{
		return; // a shell or another tool that the command starts
	}
	std::size_t size = 0;
	g_Begin = Map<const std::uint64_t>("NEVER_RUN_STATEMENTS", PROT_READ, size);
	g_End = g_Begin + size / sizeof(std::uint64_t);
	g_Hits = Map<std::uint8_t>("NEVER_RUN_HITS", PROT_READ | PROT_WRITE, size);
	// The program is the first one in the list.
	dl_iterate_phdr(
	    [](dl_phdr_info* inObject, std::size_t, void*) {
		    g_Program = inObject->dlpi_addr;
		    return 1;
	    },
	    nullptr);
	const std::uintptr_t first = (g_Program + *g_Begin) & ~std::uintptr_t(4095);
	if (mprotect(reinterpret_cast<void*>(first), g_Program + g_End[-1] + 1 - first,
	             PROT_READ | PROT_WRITE | PROT_EXEC) != 0)
	{
		std::abort();
	}
	struct sigaction action = {};
	action.sa_sigaction = HandleBreakpoint;
	action.sa_flags = SA_SIGINFO | SA_NODEFER;
	sigaction(SIGTRAP, &action, nullptr);
	g_Code.reserve(static_cast<std::size_t>(g_End - g_Begin));
	for (const std::uint64_t* statement = g_Begin; statement != g_End; ++statement)
	{
		auto* code = reinterpret_cast<std::uint8_t*>(g_Program + *statement);
		g_Code.push_back(*code);
		if (g_Hits[statement - g_Begin] == 0)
		{
			*code = BREAKPOINT;
		}
	}
}

} // namespace
