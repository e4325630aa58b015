#include "apps/heist/SharedPace.h"

#include "engine/core/FastClock.h"
#include "engine/core/Time.h"
#include "engine/frame/CommonPace.h"
#include "engine/net/Transport.h"

#include <array>
#include <cstdio>
#include <cstdlib>
#include <new>
#include <stdexcept>
#include <sys/mman.h>
#include <unistd.h>

using engine::CommonPace;

namespace
{

// The memory's descriptor and the child's place.
constexpr const char* VARIABLE = "HEIST_PACE";

int g_Memory = -1;
CommonPace* g_Pace = nullptr;
std::size_t g_OwnPlace = 0;
std::array<bool, CommonPace::MAX_PARTS> g_IsTaken{};

void* Map(int inMemory)
{
	void* memory = mmap(nullptr, sizeof(CommonPace), PROT_READ | PROT_WRITE, MAP_SHARED, inMemory, 0);
	if (memory == MAP_FAILED)
	{
		throw std::bad_alloc();
	}
	return memory;
}

} // namespace

void SharedPace::Begin()
{
	g_Memory = memfd_create("heist-pace", 0);
	if (g_Memory < 0 || ftruncate(g_Memory, sizeof(CommonPace)) != 0)
	{
		throw std::runtime_error("there is no memory to share");
	}
	g_Pace = new (Map(g_Memory)) CommonPace;
	engine::FastClock::SetLogClock(&Seconds);
}

double SharedPace::Seconds()
{
	return g_Pace != nullptr ? g_Pace->Latest() * engine::Time::SERVER_FRAME : engine::Time::Real();
}

int SharedPace::TakePlace()
{
	for (std::size_t i = 0; i < g_IsTaken.size() && g_Pace != nullptr; ++i)
	{
		if (!g_IsTaken[i])
		{
			g_IsTaken[i] = true;
			// The others wait while it starts, or on a busy machine they would give up before the server listens.
			g_Pace->Enter(i);
			return static_cast<int>(i);
		}
	}
	return NO_PLACE;
}

void SharedPace::GiveBack(int inPlace)
{
	if (inPlace != NO_PLACE)
	{
		// It may have crashed, and the others still wait for it.
		g_Pace->Leave(static_cast<std::size_t>(inPlace));
		g_IsTaken[static_cast<std::size_t>(inPlace)] = false;
	}
}

void SharedPace::Hand(int inPlace)
{
	if (inPlace != NO_PLACE)
	{
		setenv(VARIABLE, (std::to_string(g_Memory) + " " + std::to_string(inPlace)).c_str(), 1);
	}
}

bool SharedPace::Follow()
{
	const char* value = std::getenv(VARIABLE);
	int memory = -1;
	std::size_t place = 0;
	if (value == nullptr || std::sscanf(value, "%d %zu", &memory, &place) != 2 || place >= CommonPace::MAX_PARTS)
	{
		return false;
	}
	g_Pace = static_cast<CommonPace*>(Map(memory));
	engine::FastClock::SetLogClock(&Seconds);
	g_Pace->KeepStep(place);
	g_OwnPlace = place;
	engine::Transport::FollowGameTime();
	engine::FastClock::LetFramesWaitForAnswers();
	engine::FastClock::LetRealSecondsFollowFrames();
	return true;
}

void SharedPace::StepAside()
{
	g_Pace->Leave(g_OwnPlace);
}
