#include "engine/frame/Frame.h"

#include "engine/audio/AudioOutput.h"
#include "engine/core/ComponentLists.h"
#include "engine/core/Destruction.h"
#include "engine/core/Profiler.h"
#include "engine/core/Scene.h"
#include "engine/core/TaskRun.h"
#include "engine/core/Time.h"
#include "engine/frame/CommonPace.h"
#include "engine/input/Input.h"
#include "engine/navigation/Navigation.h"
#include "engine/net/Network.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/DrawDevice.h"
#include "engine/tween/Tween.h"
#include "engine/ui/CanvasPainter.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiManager.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace engine
{

Event<bool> Application::OnPaused;
Event<bool> Application::OnFocused;

namespace
{

struct QuitState
{
	bool IsQuitting = false;
	int Status = 0;
};

QuitState g_Quit;
bool g_IsDrawn = true;
bool g_IsHidden = false;
bool g_IsInPhysicsStep = false;
double g_FramesPerSecond = 30.0;

// Whoever runs side by side with others.
struct OwnStep
{
	CommonPace* Pace = nullptr;
	std::size_t Place = 0;
};
OwnStep g_Step;

template <class Step>
void Measure(Profiler::Phase inPhase, Step inStep)
{
	const Profiler::Scope scope(inPhase);
	inStep();
}

void RunMeasured(ComponentLists::Kind inKind, Profiler::Phase inPhase)
{
	Measure(inPhase, [inKind] { ComponentLists::Run(inKind); });
}

void ResumeTasks(TaskWait::Phase inPhase)
{
	Measure(Profiler::TASKS, [inPhase] { TaskRun::ResumeDue(inPhase); });
}

void RunPhysicsSteps()
{
	static double left = 0.0;
	left += Time::Delta();
	// A frame's length is a rounded number; a hair less than a step still is one.
	g_IsInPhysicsStep = true;
	while (left > Time::PHYSICS_STEP - 1e-6)
	{
		left -= Time::PHYSICS_STEP;
		RunMeasured(ComponentLists::PHYSICS_STEP, Profiler::PHYSICS_STEP);
		Measure(Profiler::PHYSICS, &PhysicsWorld::Step);
		ResumeTasks(TaskWait::Phase::PhysicsStep);
	}
	g_IsInPhysicsStep = false;
}

bool IsPictureDue()
{
	// One now and then loads and compiles what has come since: all at once it takes a second.
	constexpr double SECONDS_BETWEEN_HIDDEN = 5.0;
	static double last = 0.0;
	if (!g_IsDrawn || (g_IsHidden && Time::UnscaledNow() - last < SECONDS_BETWEEN_HIDDEN))
	{
		return false;
	}
	last = Time::UnscaledNow();
	return true;
}

constexpr double LONGEST_FRAME = 0.1;

// Gives the moment at which the next frame should have begun: what was missed before that is not made up for.
double SleepUntil(double inNext, double inSpeed, bool inIsElastic)
{
	const double now = Time::Real();
	if (inNext > now)
	{
		std::this_thread::sleep_for(std::chrono::duration<double>(inNext - now));
	}
	else if (inIsElastic && now - inNext > LONGEST_FRAME / inSpeed)
	{
		// In a burst of long frames, with the keys of this moment, a player would be carried away at once.
		Network::HandleHalt();
		return now - LONGEST_FRAME / inSpeed;
	}
	else if (now - inNext > 1.0)
	{
		// Too far behind to catch up: a burst of frames would only make it worse.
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
	ComponentLists::RunStarts();
	RunPhysicsSteps();
	ComponentLists::RunStarts();
	// On a server screens exist as well, but nobody sees or touches them.
	const bool hasPlayer = !Network::IsServer();
	if (hasPlayer)
	{
		const Profiler::Scope scope(Profiler::SCREENS);
		EventSystem::Step();
		UiManager::Step();
	}
	Navigation::Step();
	RunMeasured(ComponentLists::UPDATE, Profiler::UPDATE);
	ResumeTasks(TaskWait::Phase::Frame);
	Measure(Profiler::ANIMATION, &Tween::StepAll);
	RunMeasured(ComponentLists::ANIMATION, Profiler::ANIMATION);
	RunMeasured(ComponentLists::LATE_UPDATE, Profiler::LATE_UPDATE);
	AudioOutput::Update();
	Destruction::CarryOut();
	Measure(Profiler::NETWORK, &Network::Publish);
	if (hasPlayer)
	{
		// Or a screen that has just come would be seen without its words for a frame.
		ComponentLists::RunStarts();
		Measure(Profiler::SCREENS, &Layout::ArrangeAll);
	}
	if (DrawDevice* device = DrawDevice::Current(); device != nullptr && IsPictureDue())
	{
		const Profiler::Scope scope(Profiler::CAMERA);
		CanvasPainter::DrawAll(*device);
		device->DrawFrame();
	}
	ResumeTasks(TaskWait::Phase::EndOfFrame);
	Destruction::CarryOut();
	Scenes::CarryOutOrders();
	Profiler::EndFrame();
}

bool Frame::IsInPhysicsStep()
{
	return g_IsInPhysicsStep;
}

void Frame::SetDrawn(bool inIsDrawn)
{
	g_IsDrawn = inIsDrawn;
}

void Frame::SetHidden(bool inIsHidden)
{
	g_IsHidden = inIsHidden;
}

void Frame::SetRate(double inFramesPerSecond)
{
	g_FramesPerSecond = inFramesPerSecond;
}

void CommonPace::KeepStep(std::size_t inPart)
{
	g_Step = {this, inPart};
}

void Frame::RunUntilQuit(double inFramesPerSecond, double inSpeed, Pace inPace)
{
	g_FramesPerSecond = inFramesPerSecond;
	double next = Time::Real();
	const bool isInStep = g_Step.Pace != nullptr;
	if (isInStep)
	{
		g_Step.Pace->Enter(g_Step.Place);
	}
	const bool isElastic = inPace == Pace::Elastic && !isInStep;
	while (!Application::IsQuitting())
	{
		double length = isInStep ? Time::SERVER_FRAME : 1.0 / g_FramesPerSecond;
		const double late = (Time::Real() - next) * inSpeed;
		if (isElastic && late > length)
		{
			length = std::min(late, LONGEST_FRAME);
		}
		if (isInStep)
		{
			g_Step.Pace->BeginFrame(g_Step.Place, [] { return !Application::IsQuitting(); });
		}
		Run(length);
		if (isInStep)
		{
			g_Step.Pace->EndFrame(g_Step.Place);
		}
		next = SleepUntil(next + length / inSpeed, inSpeed, isElastic);
	}
	if (isInStep)
	{
		g_Step.Pace->Leave(g_Step.Place);
	}
}

void Application::Quit(int inStatus)
{
	g_Quit = {true, inStatus};
}

bool Application::IsQuitting()
{
	return g_Quit.IsQuitting;
}

int Application::Status()
{
	return g_Quit.Status;
}

void Application::Reset()
{
	g_Quit = {};
}

} // namespace engine
