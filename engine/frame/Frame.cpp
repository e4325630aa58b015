#include "engine/frame/Frame.h"

#include "engine/audio/AudioOutput.h"
#include "engine/core/Application.h"
#include "engine/core/ClockOverrides.h"
#include "engine/core/ComponentScheduler.h"
#include "engine/core/DestroyQueue.h"
#include "engine/core/Profiler.h"
#include "engine/core/Scene.h"
#include "engine/core/StepMotion.h"
#include "engine/core/SystemdNotifier.h"
#include "engine/core/TaskRun.h"
#include "engine/core/Time.h"
#include "engine/frame/FrameBarrier.h"
#include "engine/input/Input.h"
#include "engine/navigation/Navigation.h"
#include "engine/net/Network.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Screen.h"
#include "engine/tween/Tween.h"
#include "engine/ui/CanvasBuilder.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiManager.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>
#include <utility>

namespace engine
{

namespace
{

bool g_IsRenderingEnabled = true;
bool g_IsHidden = false;
double g_FramesPerSecond = 30.0;

// The main loop's clock.
double (*g_Now)() = &Time::Real;
void (*g_Sleep)(double) = [](double inSeconds) {
	std::this_thread::sleep_for(std::chrono::duration<double>(inSeconds));
};

// Barrier and index of this process if it runs in lockstep with others.
struct OwnStep
{
	FrameBarrier* Barrier = nullptr;
	std::size_t Place = 0;
};
OwnStep g_Step;

template <class Step>
void Measure(Profiler::Phase inPhase, Step inStep)
{
	const Profiler::Scope scope(inPhase);
	inStep();
}

void RunMeasured(ComponentScheduler::Kind inKind, Profiler::Phase inPhase)
{
	Measure(inPhase, [inKind] { ComponentScheduler::Run(inKind); });
}

void ResumeTasks(TaskAwaiter::Phase inPhase)
{
	Measure(Profiler::TASKS, [inPhase] { TaskRun::ResumeDue(inPhase); });
}

// Returns where the frame lies between the last physics step, 0, and the next one, 1.
float RunPhysicsSteps()
{
	static double left = 0.0;
	left += Time::Delta();
	// Frame times are rounded, so a step may fall short by a rounding error.
	ComponentScheduler::SetInPhysicsStep(true);
	while (left > Time::PHYSICS_STEP - 1e-6)
	{
		left -= Time::PHYSICS_STEP;
		StepMotion::BeginStep();
		RunMeasured(ComponentScheduler::PHYSICS_STEP, Profiler::PHYSICS_STEP);
		Measure(Profiler::PHYSICS, &PhysicsWorld::Step);
		ResumeTasks(TaskAwaiter::Phase::PhysicsStep);
	}
	ComponentScheduler::SetInPhysicsStep(false);
	// Less is the sum of rounding errors.
	constexpr double LEAST = 0.01;
	const double share = left / Time::PHYSICS_STEP;
	return share > LEAST ? static_cast<float>(share) : 0.0f;
}

// Whether each frame has the same number of physics steps, as at exactly 60 frames per second. Then bodies need no
// smoothing. Frames that follow the display's refreshes vary slightly, so they do.
bool IsInStep(float inShare)
{
	constexpr double ROUNDING = 1e-6;
	const double steps = Time::Delta() / Time::PHYSICS_STEP;
	return inShare == 0.0f && std::abs(steps - std::round(steps)) < ROUNDING;
}

bool ShouldRender()
{
	// Rendering now and then loads new textures and compiles new shaders. All at once would take a second.
	constexpr double SECONDS_BETWEEN_HIDDEN = 5.0;
	static double last = 0.0;
	if (!g_IsRenderingEnabled || (g_IsHidden && Time::UnscaledNow() - last < SECONDS_BETWEEN_HIDDEN))
	{
		return false;
	}
	last = Time::UnscaledNow();
	return true;
}

// Frame pacing: each frame is visible for the same number of refreshes of the display. At exactly 60 frames per second,
// those of a 144 Hz display would be visible for two or three by turns, which looks like stutter.
struct Pace
{
	int Refreshes;
	double RefreshSeconds;

	// With several refreshes, waiting for them paces the main loop.
	double Tolerance() const { return Refreshes > 1 ? RefreshSeconds / 2.0 : 0.0; }
};

Pace FindPace()
{
	// Slightly below the limit, such as 55 frames per second at 165 Hz, is better than far above it.
	constexpr double TOLERANCE = 0.9;
	const double rate = RenderQuality::Current().HasVSync ? Screen::RefreshRate() : 0.0;
	const int refreshes = std::max(static_cast<int>(rate / (g_FramesPerSecond * TOLERANCE)), 1);
	return {refreshes, 1.0 / std::max(rate, g_FramesPerSecond)};
}

// Keeps the frame visible for its other refreshes, unless the next one is due. A longer swap interval would do so as
// well, but makes games crawl under XWayland and on displays with a variable refresh rate.
void PresentAgain(const Pace& inPace, double inNext)
{
	DrawDevice* device = g_IsRenderingEnabled && !g_IsHidden ? DrawDevice::Current() : nullptr;
	for (int i = 1; device != nullptr && i < inPace.Refreshes && g_Now() + inPace.Tolerance() < inNext; ++i)
	{
		device->PresentAgain();
	}
}

constexpr double MAX_FRAME_SECONDS = 0.1;

// Returns when the next frame should have begun. Frames missed before that are skipped.
double SleepUntil(double inNext, double inTolerance, double inSpeed, bool inIsElastic)
{
	constexpr double MAX_LAG = 1.0;
	static double last = inNext;
	const double now = g_Now();
	const double sinceLast = now - std::exchange(last, now);
	if (inNext > now + inTolerance)
	{
		g_Sleep(inNext - now);
	}
	else if (inIsElastic && now - inNext > MAX_FRAME_SECONDS / inSpeed)
	{
		// Catching up with the current input would move the player too far.
		Network::HandleStall((now - inNext) * inSpeed - MAX_FRAME_SECONDS);
		return now - MAX_FRAME_SECONDS / inSpeed;
	}
	else if (now - inNext > MAX_LAG)
	{
		// Too far behind to catch up: a burst of frames would only make it worse. If the machine is just too slow,
		// clients follow its pace.
		if (sinceLast > MAX_LAG && g_Step.Barrier == nullptr)
		{
			Network::HandleStall((now - inNext) * inSpeed);
		}
		return now;
	}
	return inNext;
}

} // namespace

void Frame::Run(double inUnscaledSeconds)
{
	Time::Advance(inUnscaledSeconds);
	Measure(Profiler::NETWORK, &Network::Receive);
	Input::Step();
	ComponentScheduler::RunStarts();
	const float share = RunPhysicsSteps();
	StepMotion::MoveViews(share);
	ComponentScheduler::RunStarts();
	// UI screens exist on a server as well, but no player sees or uses them.
	const bool hasPlayer = !Network::IsServer();
	if (hasPlayer)
	{
		const Profiler::Scope scope(Profiler::SCREENS);
		EventSystem::Step();
		UiManager::Step();
	}
	Navigation::Step();
	RunMeasured(ComponentScheduler::UPDATE, Profiler::UPDATE);
	ResumeTasks(TaskAwaiter::Phase::Frame);
	Measure(Profiler::ANIMATION, &Tween::StepAll);
	RunMeasured(ComponentScheduler::ANIMATION, Profiler::ANIMATION);
	RunMeasured(ComponentScheduler::LATE_UPDATE, Profiler::LATE_UPDATE);
	AudioOutput::Update();
	DestroyQueue::Flush();
	Measure(Profiler::NETWORK, &Network::Publish);
	if (hasPlayer)
	{
		// Otherwise a new screen would be rendered without its texts for one frame.
		ComponentScheduler::RunStarts();
		Measure(Profiler::SCREENS, &Layout::ArrangeAll);
	}
	if (DrawDevice* device = DrawDevice::Current(); device != nullptr && ShouldRender())
	{
		const Profiler::Scope scope(Profiler::CAMERA);
		const StepMotion::Rendering rendering(IsInStep(share) ? 1.0f : share);
		CanvasBuilder::DrawAll(*device);
		device->DrawFrame();
	}
	ResumeTasks(TaskAwaiter::Phase::EndOfFrame);
	DestroyQueue::Flush();
	Scenes::ApplyPendingLoads();
	Profiler::EndFrame();
}

void Frame::SetRenderingEnabled(bool inIsDrawn)
{
	g_IsRenderingEnabled = inIsDrawn;
}

void Frame::SetHidden(bool inIsHidden)
{
	g_IsHidden = inIsHidden;
}

void Frame::SetRate(double inFramesPerSecond)
{
	g_FramesPerSecond = inFramesPerSecond;
}

double Frame::Interval()
{
	const Pace pace = FindPace();
	return pace.RefreshSeconds * pace.Refreshes;
}

void ClockOverrides::SetLoopClock(double (*inSeconds)(), void (*inSleep)(double))
{
	g_Now = inSeconds;
	g_Sleep = inSleep;
}

void FrameBarrier::KeepStep(std::size_t inPart)
{
	g_Step = {this, inPart};
}

void Frame::RunUntilQuit(double inFramesPerSecond, double inSpeed, TimeStep inTimeStep)
{
	g_FramesPerSecond = inFramesPerSecond;
	double next = g_Now();
	const bool isInStep = g_Step.Barrier != nullptr;
	if (isInStep)
	{
		g_Step.Barrier->Enter(g_Step.Place);
	}
	const bool isVariable = inTimeStep == TimeStep::Variable && !isInStep;
	while (!Application::IsQuitting())
	{
		SystemdNotifier::PingWatchdog();
		const Pace pace = isVariable ? FindPace() : Pace{1, 1.0 / g_FramesPerSecond};
		double length = isInStep ? Time::SERVER_FRAME : pace.Refreshes * pace.RefreshSeconds;
		const double late = (g_Now() - next) * inSpeed;
		if (isVariable && late > length)
		{
			length = std::min(late, MAX_FRAME_SECONDS);
		}
		else if (pace.Refreshes > 1)
		{
			// Follows the exact refresh rate: a display of 144 Hz may have 143.9.
			constexpr double SHARE = 0.1;
			length += late * SHARE;
		}
		if (isInStep)
		{
			g_Step.Barrier->BeginFrame(g_Step.Place, [] { return !Application::IsQuitting(); });
		}
		Run(length);
		if (isInStep)
		{
			g_Step.Barrier->EndFrame(g_Step.Place);
		}
		next += length / inSpeed;
		PresentAgain(pace, next);
		next = SleepUntil(next, pace.Tolerance(), inSpeed, isVariable);
	}
	if (isInStep)
	{
		g_Step.Barrier->Leave(g_Step.Place);
	}
}

} // namespace engine
