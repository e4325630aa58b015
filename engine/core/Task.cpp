#include "engine/core/Task.h"

#include "engine/core/ClockOverrides.h"
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/TaskRun.h"
#include "engine/core/Time.h"

#include <array>

namespace engine
{

namespace
{

struct Sleeper
{
	std::shared_ptr<TaskRun> Run;
	TaskAwaiter* Wait;
	std::int64_t Since; // the frame in which it was suspended
};

std::array<std::vector<Sleeper>, 3>& Sleepers()
{
	static std::array<std::vector<Sleeper>, 3> sleepers;
	return sleepers;
}

} // namespace

Seconds::Seconds(double inSeconds) : TaskAwaiter(Phase::Frame), m_End(Time::Now() + inSeconds)
{
}

bool Seconds::IsDue()
{
	// A thousand added frame times may fall short of the sum by a rounding error.
	return Time::Now() >= m_End - 1e-6;
}

namespace
{

double (*g_RealClock)() = &Time::Real;
double g_PlaybackSpeed = 1.0;

} // namespace

void ClockOverrides::UseFrameTimeForRealSeconds()
{
	g_RealClock = &Time::UnscaledNow;
}

void ClockOverrides::SetPlaybackSpeed(double inSpeed)
{
	g_PlaybackSpeed = inSpeed;
}

double ClockOverrides::PlaybackSpeed()
{
	return g_PlaybackSpeed;
}

RealSeconds::RealSeconds(double inSeconds) : TaskAwaiter(Phase::Frame), m_End(g_RealClock() + inSeconds)
{
}

bool RealSeconds::IsDue()
{
	return g_RealClock() >= m_End;
}

bool TaskHandle::IsRunning() const
{
	return m_Run != nullptr && !m_Run->IsOver();
}

void TaskHandle::Stop()
{
	if (m_Run != nullptr)
	{
		m_Run->Stop();
	}
}

void TaskAwaiter::Sleep(Task::Handle inFrame, Phase inPhase)
{
	TaskRun& run = *inFrame.promise().Run;
	run.m_Current = inFrame;
	run.m_Awaiter = this;
	Sleepers()[static_cast<std::size_t>(inPhase)].push_back({run.shared_from_this(), this, Time::FrameCount()});
}

bool TaskJoin::await_ready() const
{
	return m_Run == nullptr || m_Run->IsOver();
}

void TaskJoin::await_suspend(Task::Handle inFrame)
{
	TaskRun& run = *inFrame.promise().Run;
	run.m_Current = inFrame;
	run.m_Awaiter = this;
	m_Run->m_Waiters.push_back(run.shared_from_this());
}

void TaskPromise::unhandled_exception()
{
	try
	{
		throw;
	}
	catch (const std::exception& error)
	{
		const Ref<Component> host = Run->m_Host;
		Log::Exception(host ? "a task of " + host->LogName() : "a task", error);
	}
}

std::coroutine_handle<> TaskPromise::Ended(Handle inFrame) noexcept
{
	const Handle waiting = inFrame.promise().Waiting;
	TaskRun& run = *inFrame.promise().Run;
	run.m_Current = waiting;
	// If no task awaits it, control returns to the scheduler, which finishes the run.
	return waiting ? std::coroutine_handle<>(waiting) : std::noop_coroutine();
}

std::coroutine_handle<> details::NestedTask::await_suspend(Task::Handle inWaiting)
{
	TaskPromise& promise = Frame.promise();
	promise.Run = inWaiting.promise().Run;
	promise.Waiting = inWaiting;
	promise.Run->m_Current = Frame;
	return Frame;
}

std::shared_ptr<TaskRun> TaskRun::Start(Component& inHost, Task inTask)
{
	auto run = std::allocate_shared<TaskRun>(BlockAllocator<TaskRun>());
	if (!inHost.Holder().IsActive() || !inTask.m_Frame)
	{
		run->m_IsOver = true;
		return run;
	}
	run->m_Host = inHost;
	run->m_Current = inTask.m_Frame;
	run->m_Root = std::move(inTask);
	run->m_Root.m_Frame.promise().Run = run.get();
	inHost.m_Tasks.push_back(run);
	run->Resume();
	return run;
}

void TaskRun::Stop()
{
	m_IsStopped = true;
	// A running coroutine must not be destroyed. It ends at its next wait.
	if (!m_IsExecuting)
	{
		Finish();
	}
}

Task::Handle TaskRun::OutermostDeadFrame() const
{
	Task::Handle outermost;
	for (Task::Handle frame = m_Current; frame; frame = frame.promise().Waiting)
	{
		if (frame.promise().HasOwner && !frame.promise().Owner)
		{
			outermost = frame;
		}
	}
	return outermost;
}

void TaskRun::Resume()
{
	const std::shared_ptr<TaskRun> self = shared_from_this();
	if (m_IsOver)
	{
		return;
	}
	m_Awaiter = nullptr;
	if (const Task::Handle dead = OutermostDeadFrame())
	{
		// The awaiting coroutine continues, which destroys the dead ones.
		m_Current = dead.promise().Waiting;
	}
	if (!m_Host || m_IsStopped || !m_Current)
	{
		Finish();
		return;
	}
	m_IsExecuting = true;
	std::coroutine_handle<>(m_Current).resume();
	m_IsExecuting = false;
	if (!m_Current || m_IsStopped)
	{
		Finish();
	}
}

void TaskRun::Finish()
{
	if (m_IsOver)
	{
		return;
	}
	const std::shared_ptr<TaskRun> self = shared_from_this();
	m_IsOver = true;
	m_Awaiter = nullptr;
	m_Current = {};
	m_Root = Task();
	if (m_Host)
	{
		std::erase(m_Host->m_Tasks, self);
	}
	const std::vector<std::shared_ptr<TaskRun>> waiters = std::exchange(m_Waiters, {});
	for (const std::shared_ptr<TaskRun>& waiter : waiters)
	{
		waiter->Resume();
	}
}

void TaskRun::ResumeDue(TaskAwaiter::Phase inPhase)
{
	static std::array<std::vector<Sleeper>, 3> spare;
	std::vector<Sleeper>& sleepers = Sleepers()[static_cast<std::size_t>(inPhase)];
	// Tasks that are suspended meanwhile are added to the new list and wait for the next round.
	std::vector<Sleeper> round = std::exchange(spare[static_cast<std::size_t>(inPhase)], {});
	std::swap(round, sleepers);
	const std::int64_t frame = Time::FrameCount();
	for (Sleeper& sleeper : round)
	{
		// The run was stopped or is waiting for something else by now, so this entry is out of date.
		if (sleeper.Run->IsOver() || sleeper.Run->m_Awaiter != sleeper.Wait)
		{
			continue;
		}
		const bool isOld = inPhase != TaskAwaiter::Phase::Frame || sleeper.Since < frame;
		bool isDue = false;
		try
		{
			// The condition of a destroyed object's task must not be called any more.
			isDue = isOld && (!sleeper.Run->m_Host || sleeper.Run->OutermostDeadFrame() || sleeper.Wait->IsDue());
		}
		catch (const std::exception& error)
		{
			Log::Exception("the condition of a task", error);
			sleeper.Run->Stop();
			continue;
		}
		if (isDue)
		{
			sleeper.Run->Resume();
		}
		else
		{
			sleepers.push_back(std::move(sleeper));
		}
	}
	round.clear();
	spare[static_cast<std::size_t>(inPhase)] = std::move(round);
}

} // namespace engine
