#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A test, or a measurement, that needs several processes, because a process plays one role in one match: each part runs
// in a child of its own, and all of them write what they know on one board.
//
//     Processes processes;
//     processes.Add("server", [](Board& board) { ...; board.Write("port", ...); });
//     processes.Add("client", [](Board& board) { Connect(board.WaitFor("port")); ...; board.Write("score", ...); });
//     const Board& board = processes.Run();
//     EXPECT_EQ(board.Read("score"), "3");
//
// A part has failed when one of its expectations has, when it throws, crashes, or takes too long; so has the test then.
//
// A busy machine changes nothing for parts that run side by side: `Processes processes(Pace::Lockstep)`.
enum class Pace
{
	RealTime, // each part by itself
	Lockstep  // as fast as the slowest of them can; what they do is timed in game time alone
};

// Memory that all the parts share. The latest text under a key counts.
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
	// Empty when there is none.
	std::string Read(std::string_view inKey) const;
	double ReadNumber(std::string_view inKey) const;
	// Sleeps until somebody has written it; throws after too long a time.
	std::string WaitFor(std::string_view inKey, double inSeconds = 20.0) const;

private:
	friend class Processes;
	struct Memory;

	void Forget(std::string_view inKey);
	bool Contains(std::string_view inKey) const;
	// Nobody waits for this part until somebody has written that.
	void StopTheFrames(std::string_view inKey) const;

	Memory* m_Memory;
};

class Processes
{
public:
	using Part = std::function<void(Board&)>;

	explicit Processes(Pace inPace = Pace::RealTime) : m_Pace(inPace) {}

	// The name also stands in front of the part's log lines.
	void Add(std::string inName, Part inPart);
	// Runs for as long as the others do.
	void AddHelper(std::string inName, Part inPart);

	// Runs all parts and waits for them, at most so many real seconds.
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

// Runs frames of 1/30 s game time, so many times as fast as the clock if that sets the pace, until the condition holds.
// False when it did not within so much game time.
bool RunFramesUntil(const std::function<bool()>& inCondition, double inSeconds, double inSpeed = 1.0);
void RunFrames(double inSeconds, double inSpeed = 1.0);
// From now on this part, which runs side by side with others, draws so many pictures a second, each a frame of its own.
// Below ten it lives slowly, as the program does.
void SetFrameRate(double inPictures);
// This part, which runs side by side with others, runs no frames for so long, as if the system had halted it.
void SimulateHang(double inSeconds);
// Of the frame alone: waiting for the other parts takes processor time as well.
double ProcessorSecondsOfLastFrame();
// Board::WaitFor for parts that have to go on living meanwhile.
void RunFramesUntilWritten(const Board& inBoard, std::string_view inKey, double inSeconds = 20.0);

// For a helper that runs no frames while the others run side by side: waits until they have ended the next one, and
// gives the time that they live in. They wait in turn until it asks again.
double WaitForNextStep();
