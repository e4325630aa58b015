#pragma once

#include <cstdint>
#include <string>

namespace engine
{

// Measures how long each phase of a frame takes.
class Profiler
{
public:
	enum Phase : int // fixed underlying type, because `EnumName` tries undeclared values
	{
		UPDATE,
		PHYSICS_STEP, // HandlePhysicsStep, of all steps in the frame
		LATE_UPDATE,
		CAMERA,
		NETWORK,   // receiving and sending
		PHYSICS,   // rigid bodies and collisions
		TASKS,     // in every phase of the frame
		ANIMATION, // including tweens
		SCREENS,
		PHASE_COUNT
	};

	// Duration of a phase in the last complete frame.
	static std::int64_t Nanoseconds(Phase inPhase);
	static double Milliseconds(Phase inPhase) { return static_cast<double>(Nanoseconds(inPhase)) / 1e6; }

	// Phases are always measured. While the profiler is both enabled and logging, each frame also adds a line to the
	// file: its game time, then the milliseconds of the phases in their order. The first line names them.
	static void SetLogFile(std::string inPath);
	static void SetLogging(bool inIsLogging);
	static void SetEnabled(bool inIsEnabled);

	// Adds its lifetime to a phase. Used by Frame.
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
