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

constexpr double STALL = 0.5;
constexpr int STALLED_FRAME = 20;
constexpr int FRAMES = 100;

// Stalls the process once, and measures how far game time then catches up with real time.
class StallingComponent final : public Component
{
public:
	void HandleUpdate() override
	{
		++m_Frames;
		if (m_Frames == STALLED_FRAME)
		{
			std::this_thread::sleep_for(std::chrono::duration<double>(STALL));
			m_Lead = Time::Real() - Time::UnscaledNow();
		}
		if (m_Frames > STALLED_FRAME)
		{
			MaxCaughtUp = std::max(MaxCaughtUp, m_Lead - (Time::Real() - Time::UnscaledNow()));
		}
		if (m_Frames == FRAMES)
		{
			Application::Quit();
		}
	}

	double MaxCaughtUp = 0.0;

private:
	int m_Frames = 0;
	double m_Lead = 0.0; // real time ahead of game time after the stall
};
const Registration<StallingComponent> REGISTRATION("StallingComponent");

double MeasureCaughtUpTime(double inFramesPerSecond, Frame::TimeStep inPace)
{
	Application::Reset();
	SceneObject& object = SceneObject::Create("StallingComponent");
	const auto& component = object.AddComponent<StallingComponent>();
	Frame::RunUntilQuit(inFramesPerSecond, 1.0, inPace);
	const double caughtUp = component.MaxCaughtUp;
	object.Destroy();
	return caughtUp;
}

} // namespace

// Catching up with the current input would move a player too far. On a server, the clients have kept playing during the
// stall.
TEST(Frame, OnlyServersCatchUpAfterAStall)
{
	EXPECT_LT(MeasureCaughtUpTime(60.0, Frame::TimeStep::Variable), 0.2);
	EXPECT_GT(MeasureCaughtUpTime(30.0, Frame::TimeStep::Fixed), STALL - 0.1);
}
