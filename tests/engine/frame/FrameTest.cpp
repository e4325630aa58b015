#include "engine/frame/Frame.h"
#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <thread>

using namespace engine;

namespace
{

constexpr double HALT = 0.5;
constexpr int HALTED_FRAME = 20;
constexpr int FRAMES = 100;

// Stalls the process once, and measures how far game time then catches up with real time.
class Halter final : public Component
{
public:
	void HandleUpdate() override
	{
		++m_Frames;
		if (m_Frames == HALTED_FRAME)
		{
			std::this_thread::sleep_for(std::chrono::duration<double>(HALT));
			m_Lead = Time::Real() - Time::UnscaledNow();
		}
		if (m_Frames > HALTED_FRAME)
		{
			MostMadeUp = std::max(MostMadeUp, m_Lead - (Time::Real() - Time::UnscaledNow()));
		}
		if (m_Frames == FRAMES)
		{
			Application::Quit();
		}
	}

	double MostMadeUp = 0.0;

private:
	int m_Frames = 0;
	double m_Lead = 0.0; // real time ahead of game time after the stall
};
const Registration<Halter> REGISTRATION("Halter");

double MeasureMadeUp(double inFramesPerSecond, Frame::TimeStep inPace)
{
	Application::Reset();
	SceneObject& object = SceneObject::Create("Halter");
	const auto& halter = object.AddComponent<Halter>();
	Frame::RunUntilQuit(inFramesPerSecond, 1.0, inPace);
	const double madeUp = halter.MostMadeUp;
	object.Destroy();
	return madeUp;
}

} // namespace

// Catching up with the current input would move a player too far. On a server, the clients have kept playing during the
// stall.
TEST(Frame, OnlyAServerMakesUpForAHalt)
{
	EXPECT_LT(MeasureMadeUp(60.0, Frame::TimeStep::Variable), 0.2);
	EXPECT_GT(MeasureMadeUp(30.0, Frame::TimeStep::Fixed), HALT - 0.1);
}
