#pragma once

#include <cstdint>
#include <string>

namespace engine
{

// What each step of a frame takes.
class Profiler
{
public:
	enum Phase : int // without a type, clang forbids the numbers that `EnumName` tries
	{
		UPDATE,
		PHYSICS_STEP, // the components', of all steps in the frame
		LATE_UPDATE,
		CAMERA,
		NETWORK,   // what comes in and what goes out
		PHYSICS,   // bodies and touches
		TASKS,     // wherever in the frame they go on
		ANIMATION, // with tweens
		SCREENS,
		PHASE_COUNT
	};

	// In the last whole frame.
	static std::int64_t Nanoseconds(Phase inPhase);
	static double Milliseconds(Phase inPhase) { return static_cast<double>(Nanoseconds(inPhase)) / 1e6; }

	// While it is enabled and logs, each frame adds a line to the file: its game time, then the milliseconds of the
	// phases in their order. The first line names them.
	static void SetLogFile(std::string inPath);
	static void SetLogging(bool inIsLogging);
	static void SetEnabled(bool inIsEnabled);

	// For the frame alone.
	class Scope
	{
	public:
		explicit Scope(Phase inPhase);
		~Scope();

	private:
		Phase m_Phase;
		std::int64_t m_Start;
	};
	static void EndFrame();
};

} // namespace engine
