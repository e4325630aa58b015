#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Runs a test or benchmark in several processes, because a process plays one role in one match. Each part runs in a
// forked child process, and all of them share data on a board.
//
//     Processes processes;
//     processes.Add("server", [](Board& board) { ...; board.Write("port", ...); });
//     processes.Add("client", [](Board& board) { Connect(board.WaitFor("port")); ...; board.Write("score", ...); });
//     const Board& board = processes.Run();
//     EXPECT_EQ(board.Read("score"), "3");
//
// A part has failed if one of its expectations has, or if it throws, crashes or times out. Then the test has failed,
// too.
//
// With `Processes processes(Pace::Lockstep)`, a busy machine doesn't change the result.
enum class Pace
{
	RealTime, // each process runs by itself
	Lockstep  // frame by frame together, timed by game time alone
};

// Texts by key in shared memory. The latest text of a key counts.
class Board
{
public:
	Board();
	~Board();
	Board(const Board&) = delete;
	Board& operator=(const Board&) = delete;

	void Write(std::string_view inKey, std::string_view inText);
	void Write(std::string_view inKey, double inNumber);
	bool Has(std::string_view inKey) const;
	// Returns an empty string if there is none.
	std::string Read(std::string_view inKey) const;
	double ReadNumber(std::string_view inKey) const;
	// Sleeps until a process has written the key. Throws after a timeout.
	std::string WaitFor(std::string_view inKey, double inSeconds = 20.0) const;

private:
	friend class Processes;
	struct Memory;

	void Forget(std::string_view inKey);
	bool Contains(std::string_view inKey) const;
	// Leaves the frame barrier until the key is written, so that the other processes don't wait for this one.
	void LeaveFrameBarrier(std::string_view inKey) const;

	Memory* m_Memory;
};

class Processes
{
public:
	using Part = std::function<void(Board&)>;

	explicit Processes(Pace inPace = Pace::RealTime) : m_Pace(inPace) {}

	// The name also prefixes the log lines of the process.
	void Add(std::string inName, Part inPart);
	// Helpers are killed once all other processes have ended.
	void AddHelper(std::string inName, Part inPart);

	// Runs all processes and waits for them, at most inSeconds of real time.
	const Board& Run(double inSeconds = 1200.0);

private:
	struct Child
	{
		std::string Name;
		Part Run;
		bool IsHelper = false;
		int Process = 0;
	};

	void Start(Child& outChild);
	void WaitForAll(double inSeconds);

	Pace m_Pace;
	Board m_Board;
	std::vector<Child> m_Children;
};

// Runs frames of 1/30 s until the condition holds. Returns false if it doesn't within inSeconds of game time. inSpeed
// is relative to real time, and ignored in lockstep.
bool RunFramesUntil(const std::function<bool()>& inCondition, double inSeconds, double inSpeed = 1.0);
void RunFrames(double inSeconds, double inSpeed = 1.0);
// Sets the frame rate of this process in a lockstep test, with one frame per picture. Below ten, game time runs slower
// than real time, as in the game.
void SetFrameRate(double inPictures);
// Runs no frames for this time, as if the system had halted this process of a lockstep test.
void SimulateHang(double inSeconds);
// Returns the processor time of the last frame, without that of waiting for other processes.
double ProcessorSecondsOfLastFrame();
// Like Board::WaitFor, but runs frames meanwhile.
void RunFramesUntilWritten(const Board& inBoard, std::string_view inKey, double inSeconds = 20.0);

// For helpers of lockstep tests that run no frames: waits until the others have completed their next frame, and returns
// their game time. They wait until it is called again.
double WaitForNextStep();
