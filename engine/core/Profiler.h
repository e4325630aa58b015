#pragma once

#include <cstdint>
#include <string>

namespace engine
{

// What the components' callbacks and the drawing take of a frame.
class Profiler
{
public:
	enum Phase
	{
		UPDATE,
		PHYSICS_STEP, // of all steps in the frame
		LATE_UPDATE,
		CAMERA,
		PHASE_COUNT
	};

	// In the last whole frame.
	static std::int64_t Nanoseconds(Phase inPhase);
	static double Milliseconds(Phase inPhase) { return static_cast<double>(Nanoseconds(inPhase)) / 1e6; }

	// While it is enabled and logs, each frame adds a line to the file: its game time, then the milliseconds of the
	// phases in their order.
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
