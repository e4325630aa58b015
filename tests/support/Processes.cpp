#include "tests/support/Processes.h"
#include "engine/frame/FrameBarrier.h"

#include "engine/core/ClockOverrides.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/Network.h"
#include "engine/net/Transport.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <new>
#include <stdexcept>
#include <thread>
#include <utility>

#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

// Consecutive entries, each a key and a text that end with a zero.
struct Board::Memory
{
	static constexpr std::size_t SIZE = 1 << 20;

	std::atomic_flag IsLocked;
	std::size_t Used = 0;
	char Entries[SIZE] = {};

	engine::FrameBarrier Pace;
	// The key that each process waits for without running frames.
	std::array<std::array<char, 64>, engine::FrameBarrier::MAX_PARTS> Awaited{};
};

namespace
{

class Lock
{
public:
	explicit Lock(std::atomic_flag& outFlag) : m_Flag(outFlag)
	{
		while (m_Flag.test_and_set(std::memory_order_acquire))
		{
			std::this_thread::yield();
		}
	}
	~Lock() { m_Flag.clear(std::memory_order_release); }

private:
	std::atomic_flag& m_Flag;
};

// The place of this process in the frame barrier, if the processes run in lockstep.
struct OwnPart
{
	engine::FrameBarrier* Pace = nullptr;
	std::size_t Place = 0;
};
OwnPart g_Own;

int CountFailures()
{
	const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
	const testing::TestResult& result =
	    test != nullptr ? *test->result() : testing::UnitTest::GetInstance()->ad_hoc_test_result();
	return result.total_part_count();
}

void Sleep(double inSeconds)
{
	std::this_thread::sleep_for(std::chrono::duration<double>(inSeconds));
}

} // namespace

Board::Board()
{
	void* memory = mmap(nullptr, sizeof(Memory), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
	if (memory == MAP_FAILED)
	{
		throw std::bad_alloc();
	}
	m_Memory = new (memory) Memory;
}

Board::~Board()
{
	munmap(m_Memory, sizeof(Memory));
}

void Board::Write(std::string_view inKey, std::string_view inText)
{
	const Lock lock(m_Memory->IsLocked);
	Forget(inKey);
	if (m_Memory->Used + inKey.size() + inText.size() + 2 > Memory::SIZE)
	{
		throw std::length_error("the board is full");
	}
	for (const std::string_view part : {inKey, inText})
	{
		std::memcpy(m_Memory->Entries + m_Memory->Used, part.data(), part.size());
		m_Memory->Used += part.size();
		m_Memory->Entries[m_Memory->Used++] = 0;
	}
	for (std::size_t i = 0; i < engine::FrameBarrier::MAX_PARTS; ++i)
	{
		// The waiting process is part of the next frame again, however long it takes to notice the key.
		if (inKey == m_Memory->Awaited[i].data())
		{
			m_Memory->Awaited[i] = {};
			m_Memory->Pace.Enter(i);
		}
	}
}

// Removes the key's earlier value. Otherwise a key that is written every frame would fill the board.
void Board::Forget(std::string_view inKey)
{
	char* const entries = m_Memory->Entries;
	for (std::size_t i = 0; i < m_Memory->Used;)
	{
		const std::string_view key = entries + i;
		const std::size_t end = i + key.size() + std::strlen(entries + i + key.size() + 1) + 2;
		if (key == inKey)
		{
			std::memmove(entries + i, entries + end, m_Memory->Used - end);
			m_Memory->Used -= end - i;
			return;
		}
		i = end;
	}
}

void Board::Write(std::string_view inKey, double inNumber)
{
	Write(inKey, std::to_string(inNumber));
}

bool Board::Has(std::string_view inKey) const
{
	const Lock lock(m_Memory->IsLocked);
	return Contains(inKey);
}

bool Board::Contains(std::string_view inKey) const
{
	for (std::size_t i = 0; i < m_Memory->Used;)
	{
		const std::string_view key = m_Memory->Entries + i;
		const std::string_view text = m_Memory->Entries + i + key.size() + 1;
		if (key == inKey)
		{
			return true;
		}
		i += key.size() + text.size() + 2;
	}
	return false;
}

std::string Board::Read(std::string_view inKey) const
{
	const Lock lock(m_Memory->IsLocked);
	for (std::size_t i = 0; i < m_Memory->Used;)
	{
		const std::string_view key = m_Memory->Entries + i;
		const std::string_view text = m_Memory->Entries + i + key.size() + 1;
		if (key == inKey)
		{
			return std::string(text);
		}
		i += key.size() + text.size() + 2;
	}
	return {};
}

double Board::ReadNumber(std::string_view inKey) const
{
	const std::string text = Read(inKey);
	return text.empty() ? 0.0 : std::stod(text);
}

void Board::LeaveFrameBarrier(std::string_view inKey) const
{
	const Lock lock(m_Memory->IsLocked);
	if (g_Own.Pace != nullptr && !Contains(inKey))
	{
		inKey.copy(m_Memory->Awaited[g_Own.Place].data(), m_Memory->Awaited[g_Own.Place].size() - 1);
		g_Own.Pace->Leave(g_Own.Place);
	}
}

std::string Board::WaitFor(std::string_view inKey, double inSeconds) const
{
	LeaveFrameBarrier(inKey);
	for (double waited = 0.0; waited < inSeconds; waited += 0.002)
	{
		if (Has(inKey))
		{
			return Read(inKey);
		}
		Sleep(0.002);
	}
	throw std::runtime_error("nobody wrote '" + std::string(inKey) + "'");
}

void Processes::Add(std::string inName, Part inPart)
{
	m_Children.push_back({std::move(inName), std::move(inPart)});
}

void Processes::AddHelper(std::string inName, Part inPart)
{
	m_Children.push_back({std::move(inName), std::move(inPart), true});
}

void Processes::Start(Child& outChild)
{
	std::fflush(nullptr);
	outChild.Process = fork();
	if (outChild.Process != 0)
	{
		return;
	}
	// Otherwise it would go on if the test is killed.
	prctl(PR_SET_PDEATHSIG, SIGKILL);
	engine::FrameBarrier& barrier = m_Board.m_Memory->Pace;
	const auto place = static_cast<std::size_t>(&outChild - m_Children.data());
	if (m_Pace == Pace::Lockstep)
	{
		g_Own = {&barrier, place};
		engine::Transport::FollowGameTime();
		engine::ClockOverrides::UseFrameTimeForRealSeconds();
	}
	engine::Log::SetProcessName(outChild.Name);
	const int failures = CountFailures(); // of earlier processes
	bool hasFailed = false;
	try
	{
		outChild.Run(m_Board);
	}
	catch (const std::exception& error)
	{
		engine::Log::Exception(outChild.Name, error);
		hasFailed = true;
	}
	std::fflush(nullptr);
	barrier.Leave(place);
	// Not exit(), because only the parent may clean up its objects.
	_exit(hasFailed || CountFailures() > failures || engine::Log::InternalErrorCount() > 0 ? 1 : 0);
}

const Board& Processes::Run(double inSeconds)
{
	for (std::size_t i = 0; i < m_Children.size() && m_Pace == Pace::Lockstep; ++i)
	{
		m_Board.m_Memory->Pace.Enter(i);
	}
	for (Child& child : m_Children)
	{
		Start(child);
	}
	WaitForAll(inSeconds);
	return m_Board;
}

void Processes::WaitForAll(double inSeconds)
{
	double left = inSeconds;
	for (const Child& child : m_Children)
	{
		int status = 0;
		if (child.IsHelper)
		{
			continue;
		}
		while (waitpid(child.Process, &status, WNOHANG) == 0)
		{
			Sleep(0.002);
			left -= 0.002;
			if (left < 0.0)
			{
				ADD_FAILURE() << child.Name << " takes too long";
				kill(child.Process, SIGKILL);
				left = inSeconds;
			}
		}
		EXPECT_EQ(status, 0) << child.Name << " has failed";
		// It may have crashed, and the others would wait for it.
		m_Board.m_Memory->Pace.Leave(static_cast<std::size_t>(&child - m_Children.data()));
	}
	for (const Child& child : m_Children)
	{
		if (child.IsHelper)
		{
			kill(child.Process, SIGKILL);
			waitpid(child.Process, nullptr, 0);
		}
	}
}

namespace
{

std::clock_t g_LastFrame = 0;
double g_PictureSeconds = engine::Time::SERVER_FRAME;
double g_SecondsToDraw = 0.0;

void RunTimedFrame()
{
	constexpr double MAX_FRAME_SECONDS = 0.1;
	constexpr double ROUNDING = 1e-6;
	const std::clock_t start = std::clock();
	for (g_SecondsToDraw += engine::Time::SERVER_FRAME; g_SecondsToDraw > g_PictureSeconds - ROUNDING;
	     g_SecondsToDraw -= g_PictureSeconds)
	{
		engine::Frame::Run(std::min(g_PictureSeconds, MAX_FRAME_SECONDS));
		if (g_PictureSeconds > MAX_FRAME_SECONDS + ROUNDING)
		{
			engine::Network::HandleStall(g_PictureSeconds - MAX_FRAME_SECONDS);
		}
	}
	g_LastFrame = std::clock() - start;
}

void RunFrame()
{
	if (g_Own.Pace == nullptr)
	{
		RunTimedFrame();
		return;
	}
	g_Own.Pace->BeginFrame(g_Own.Place);
	RunTimedFrame();
	g_Own.Pace->EndFrame(g_Own.Place);
}

} // namespace

void SetFrameRate(double inPictures)
{
	g_PictureSeconds = 1.0 / inPictures;
}

void SimulateHang(double inSeconds)
{
	for (double passed = 0.0; passed < inSeconds; passed += engine::Time::SERVER_FRAME)
	{
		g_Own.Pace->BeginFrame(g_Own.Place);
		g_Own.Pace->EndFrame(g_Own.Place);
	}
}

double ProcessorSecondsOfLastFrame()
{
	return static_cast<double>(g_LastFrame) / CLOCKS_PER_SEC;
}

bool RunFramesUntil(const std::function<bool()>& inCondition, double inSeconds, double inSpeed)
{
	double next = engine::Time::Real();
	for (double passed = 0.0; passed < inSeconds; passed += engine::Time::SERVER_FRAME)
	{
		RunFrame();
		if (inCondition())
		{
			return true;
		}
		if (g_Own.Pace != nullptr)
		{
			continue;
		}
		next = std::max(next + engine::Time::SERVER_FRAME / inSpeed, engine::Time::Real() - 1.0);
		Sleep(std::max(0.0, next - engine::Time::Real()));
	}
	return false;
}

void RunFrames(double inSeconds, double inSpeed)
{
	RunFramesUntil([] { return false; }, inSeconds, inSpeed);
}

void RunFramesUntilWritten(const Board& inBoard, std::string_view inKey, double inSeconds)
{
	if (!RunFramesUntil([&] { return inBoard.Has(inKey); }, inSeconds))
	{
		throw std::runtime_error("nobody wrote '" + std::string(inKey) + "'");
	}
}

double WaitForNextStep()
{
	static bool isBetweenFrames = false;
	if (std::exchange(isBetweenFrames, true))
	{
		g_Own.Pace->EndFrame(g_Own.Place);
	}
	return g_Own.Pace->WaitForOthers(g_Own.Place) * engine::Time::SERVER_FRAME;
}
