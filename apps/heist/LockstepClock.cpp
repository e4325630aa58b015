#include "apps/heist/LockstepClock.h"

#include "engine/core/ClockOverrides.h"
#include "engine/core/Time.h"
#include "engine/frame/FrameBarrier.h"
#include "engine/net/Transport.h"

#include <array>
#include <cstdio>
#include <cstdlib>
#include <new>
#include <stdexcept>
#include <sys/mman.h>
#include <unistd.h>

using engine::FrameBarrier;

namespace
{

// Environment variable with the shared memory's descriptor and the child's slot.
constexpr const char* PACE_VARIABLE = "HEIST_PACE";

int g_Memory = -1;
FrameBarrier* g_Barrier = nullptr;
std::size_t g_OwnPlace = 0;
std::array<bool, FrameBarrier::MAX_PARTS> g_IsTaken{};

void* Map(int inMemory)
{
	void* memory = mmap(nullptr, sizeof(FrameBarrier), PROT_READ | PROT_WRITE, MAP_SHARED, inMemory, 0);
	if (memory == MAP_FAILED)
	{
		throw std::bad_alloc();
	}
	return memory;
}

} // namespace

void LockstepClock::Begin()
{
	g_Memory = memfd_create("heist-pace", 0);
	if (g_Memory < 0 || ftruncate(g_Memory, sizeof(FrameBarrier)) != 0)
	{
		throw std::runtime_error("can't create shared memory");
	}
	g_Barrier = new (Map(g_Memory)) FrameBarrier;
	engine::ClockOverrides::SetLogClock(&Seconds);
}

double LockstepClock::Seconds()
{
	return g_Barrier != nullptr ? g_Barrier->Latest() * engine::Time::SERVER_FRAME : engine::Time::Real();
}

int LockstepClock::TakePlace()
{
	for (std::size_t i = 0; i < g_IsTaken.size() && g_Barrier != nullptr; ++i)
	{
		if (!g_IsTaken[i])
		{
			g_IsTaken[i] = true;
			// The other processes wait while this one starts. Otherwise they could time out before a server listens on
			// a busy machine.
			g_Barrier->Enter(i);
			return static_cast<int>(i);
		}
	}
	return NO_PLACE;
}

void LockstepClock::GiveBack(int inPlace)
{
	if (inPlace != NO_PLACE)
	{
		// If the process has crashed, the others are still waiting for it.
		g_Barrier->Leave(static_cast<std::size_t>(inPlace));
		g_IsTaken[static_cast<std::size_t>(inPlace)] = false;
	}
}

void LockstepClock::Hand(int inPlace)
{
	if (inPlace != NO_PLACE)
	{
		setenv(PACE_VARIABLE, (std::to_string(g_Memory) + " " + std::to_string(inPlace)).c_str(), 1);
	}
}

bool LockstepClock::Follow()
{
	const char* value = std::getenv(PACE_VARIABLE);
	int memory = -1;
	std::size_t place = 0;
	if (value == nullptr || std::sscanf(value, "%d %zu", &memory, &place) != 2 || place >= FrameBarrier::MAX_PARTS)
	{
		return false;
	}
	g_Barrier = static_cast<FrameBarrier*>(Map(memory));
	engine::ClockOverrides::SetLogClock(&Seconds);
	g_Barrier->KeepStep(place);
	g_OwnPlace = place;
	engine::Transport::FollowGameTime();
	engine::ClockOverrides::BlockFramesOnRequests();
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	return true;
}

void LockstepClock::LeaveBarrier()
{
	g_Barrier->Leave(g_OwnPlace);
}
