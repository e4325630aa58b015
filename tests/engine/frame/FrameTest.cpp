#include "engine/frame/Frame.h"
#include "engine/core/Application.h"
#include "engine/core/ClockOverrides.h"
#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Screen.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <functional>
#include <thread>
#include <utility>
#include <vector>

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

// Simulates a display with vertical sync, in virtual time.
class SimulatedDisplay final : public DrawDevice
{
public:
	// inQueued is how many frames the driver queues before it blocks.
	SimulatedDisplay(double inRate, int inQueued) : m_Refresh(1.0 / inRate), m_Queued(inQueued)
	{
		s_Now = 0.0;
		ClockOverrides::SetLoopClock([] { return s_Now; }, [](double inSeconds) { s_Now += inSeconds + WAKE_UP; });
		SetCurrent(this);
	}
	~SimulatedDisplay() override { SetCurrent(nullptr); }

	void DrawFrame() override
	{
		s_Now += WORK;
		OnDraw();
		Present();
		m_Shown.push_back({m_Times.back(), Time::UnscaledNow()});
		if (m_Shown.size() == FRAMES)
		{
			Application::Quit();
		}
	}
	void PresentAgain() override { Present(); }
	void DrawCamera(Camera&) override {}
	void DrawCanvas(const CanvasGeometry&) override {}
	std::shared_ptr<Font> OpenFont(const std::string&, int) override { return nullptr; }
	void ReadModel(const std::string&, Mesh&) override {}
	std::vector<std::uint8_t> ReadFramebuffer() override { return {}; }
	bool SaveScreenshot(const std::string&) override { return false; }
	const DrawStatistics& Statistics() const override { return m_Statistics; }

	std::function<void()> OnDraw = [] {};

	// Share of the frames that are visible for that many refreshes.
	double ShareVisibleFor(int inRefreshes) const
	{
		int count = 0;
		for (std::size_t i = SETTLED; i < m_Shown.size(); ++i)
		{
			count += std::lround((m_Shown[i].Time - m_Shown[i - 1].Time) / m_Refresh) == inRefreshes ? 1 : 0;
		}
		return static_cast<double>(count) / (FRAMES - SETTLED);
	}
	// By how many milliseconds the game moves on too little or too much from frame to frame, on average.
	double MotionError() const
	{
		double sum = 0.0;
		for (std::size_t i = SETTLED; i < m_Shown.size(); ++i)
		{
			const double real = m_Shown[i].Time - m_Shown[i - 1].Time;
			sum += std::abs(m_Shown[i].GameTime - m_Shown[i - 1].GameTime - real);
		}
		return sum * 1000.0 / (FRAMES - SETTLED);
	}

private:
	struct Frame
	{
		double Time;
		double GameTime;
	};

	static constexpr std::size_t FRAMES = 3000;
	static constexpr std::size_t SETTLED = 1000;
	static constexpr double WORK = 0.002;
	static constexpr double WAKE_UP = 0.0001;

	void Present()
	{
		const double next = std::ceil(s_Now / m_Refresh) * m_Refresh;
		m_Times.push_back(m_Times.empty() ? next : std::max(next, m_Times.back() + m_Refresh));
		const std::size_t blocking = m_Times.size() - 1 - std::min<std::size_t>(m_Queued, m_Times.size() - 1);
		s_Now = std::max(s_Now, m_Times[blocking]);
	}

	static inline double s_Now = 0.0;

	double m_Refresh;
	std::size_t m_Queued;
	std::vector<double> m_Times;
	std::vector<Frame> m_Shown;
	DrawStatistics m_Statistics;
};

} // namespace

// Catching up with the current input would move a player too far. On a server, the clients have kept playing during the
// stall.
TEST(Frame, OnlyServersCatchUpAfterAStall)
{
	EXPECT_LT(MeasureCaughtUpTime(60.0, Frame::TimeStep::Variable), 0.2);
	EXPECT_GT(MeasureCaughtUpTime(30.0, Frame::TimeStep::Fixed), STALL - 0.1);
}

// Otherwise, moving things seem to stutter.
TEST(Frame, IsVisibleForTheSameNumberOfRefreshesOnEveryDisplay)
{
	struct Case
	{
		int Reported;
		double Rate;
		double Limit; // frames per second
		int Refreshes;
	};
	const Case cases[] = {{50, 50.0, 60.0, 1},   {60, 59.94, 60.0, 1},  {60, 60.0, 30.0, 2},   {75, 74.97, 60.0, 1},
	                      {100, 99.9, 60.0, 1},  {120, 119.9, 60.0, 2}, {144, 143.9, 60.0, 2}, {144, 144.1, 60.0, 2},
	                      {165, 164.9, 60.0, 3}, {240, 239.8, 60.0, 4}, {360, 360.0, 60.0, 6}, {144, 144.0, 30.0, 5},
	                      {144, 60.0, 60.0, 1}}; // the display's mode has changed
	for (const Case& display : cases)
	{
		for (const int queued : {0, 1, 2})
		{
			SCOPED_TRACE(std::to_string(display.Rate) + " Hz, " + std::to_string(queued) + " queued");
			Screen::SetRefreshRate(display.Reported);
			Application::Reset();
			SimulatedDisplay simulated(display.Rate, queued);
			Frame::RunUntilQuit(display.Limit, 1.0, Frame::TimeStep::Variable);
			EXPECT_GT(simulated.ShareVisibleFor(display.Refreshes), 0.99);
			EXPECT_LT(simulated.MotionError(), 0.1);
		}
	}
}

// There are 60 physics steps per second, so bodies would stand still in every third of 90 frames.
TEST(Frame, BodiesMoveEvenlyOnEveryDisplay)
{
	struct Case
	{
		int Rate;
		double Limit; // frames per second
	};
	for (const Case& display : {Case{60, 60.0}, {60, 30.0}, {75, 60.0}, {90, 60.0}, {100, 60.0}, {144, 60.0}})
	{
		SceneObject& knife = SceneObject::Create("Knife");
		knife.AddComponent<SphereCollider>();
		auto& body = knife.AddComponent<RigidBody>();
		body.SetUsesGravity(false);
		body.SetVelocity({1.0f, 0.0f, 0.0f});
		Screen::SetRefreshRate(display.Rate);
		Application::Reset();
		SimulatedDisplay simulated(display.Rate, 1);
		int frames = 0;
		float last = 0.0f;
		float worst = 0.0f;
		simulated.OnDraw = [&] {
			const float way = knife.Position().X - std::exchange(last, knife.Position().X);
			worst = ++frames > 10 ? std::max(worst, std::abs(way / Time::Delta() - 1.0f)) : 0.0f;
		};
		Frame::RunUntilQuit(display.Limit, 1.0, Frame::TimeStep::Variable);
		EXPECT_LT(worst, 0.05f) << display.Rate << " Hz, limit " << display.Limit;
		knife.Destroy();
	}
}
