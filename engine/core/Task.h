#pragma once

#include "engine/core/BlockPool.h"
#include "engine/core/Trackable.h"

#include <concepts>
#include <coroutine>
#include <functional>
#include <memory>

namespace engine
{

class Component;
class TaskRun;

// A coroutine for work that takes several frames, started on a component with `StartTask`. It runs immediately up to
// its first wait. It ends early when its component is destroyed or the component's object is deactivated, and when the
// object whose member function it is gets destroyed. Arguments are values, `Ref`s or shared pointers: a plain reference
// would dangle after the first wait. Its locals may outlive a destroyed object by a frame, so their destructors must
// not refer to it.
//
// Inside: co_await NextFrame(), Seconds(2.0f), RealSeconds(..), Until(condition), NextPhysicsStep(), EndOfFrame(),
// another Task, or the handle of a running one. GCC 12 destroys some temporaries in an expression with a co_await
// twice: braced lists, conditional values, lambdas. Store them in a variable first; tools/check-tasks finds them.
class [[nodiscard]] Task
{
public:
	struct promise_type;
	using Handle = std::coroutine_handle<promise_type>;

	Task() = default;
	Task(Task&& inOther) noexcept : m_Frame(std::exchange(inOther.m_Frame, {})) {}
	Task& operator=(Task&& inOther) noexcept
	{
		std::swap(m_Frame, inOther.m_Frame);
		return *this;
	}
	~Task()
	{
		if (m_Frame)
		{
			m_Frame.destroy();
		}
	}

	// Awaiting a task runs it inside the awaiting one, which continues in the frame in which it ends.
	auto operator co_await() &&;

private:
	friend class TaskRun;
	explicit Task(Handle inFrame) : m_Frame(inFrame) {}

	Handle m_Frame;
};

// Handle of a started task. Dropping the handle does not stop the task.
class TaskHandle
{
public:
	TaskHandle() = default;
	explicit TaskHandle(std::shared_ptr<TaskRun> inRun) : m_Run(std::move(inRun)) {}

	bool IsRunning() const;
	void Stop();

private:
	friend struct TaskJoin;
	std::shared_ptr<TaskRun> m_Run;
};

// Base class of what a task can wait for. The object lives in the frame of the suspended coroutine.
class TaskAwaiter
{
public:
	enum class Phase
	{
		Frame,
		PhysicsStep,
		EndOfFrame
	};

	virtual ~TaskAwaiter() = default;
	virtual bool IsDue() { return true; }

	bool await_ready() const { return false; }
	void await_suspend(Task::Handle inFrame) { Sleep(inFrame, m_Phase); }
	void await_resume() const {}

protected:
	explicit TaskAwaiter(Phase inPhase) : m_Phase(inPhase) {}
	void Sleep(Task::Handle inFrame, Phase inPhase);

private:
	Phase m_Phase;
};

struct NextFrame final : TaskAwaiter
{
	NextFrame() : TaskAwaiter(Phase::Frame) {}
};

struct NextPhysicsStep final : TaskAwaiter
{
	NextPhysicsStep() : TaskAwaiter(Phase::PhysicsStep) {}
};

// Waits until layout and rendering of this frame are done.
struct EndOfFrame final : TaskAwaiter
{
	EndOfFrame() : TaskAwaiter(Phase::EndOfFrame) {}
};

// Waits in game time, until the first frame at or after the end. Zero or less waits for one frame.
struct Seconds final : TaskAwaiter
{
	explicit Seconds(double inSeconds);
	bool IsDue() override;

private:
	double m_End;
};

// Waits in real time, independent of the game's clock.
struct RealSeconds final : TaskAwaiter
{
	explicit RealSeconds(double inSeconds);
	bool IsDue() override;

private:
	double m_End;
};

// Continues immediately if the condition holds. Otherwise the condition is checked once a frame.
struct Until final : TaskAwaiter
{
	explicit Until(std::function<bool()> inCondition) : TaskAwaiter(Phase::Frame), m_Condition(std::move(inCondition))
	{
	}
	bool await_ready() const { return m_Condition(); }
	bool IsDue() override { return m_Condition(); }

	// Only named objects can be awaited: with `co_await Until([holder] {..})` GCC 12 destroys the condition twice.
	Until& operator co_await() & { return *this; }
	void operator co_await() && = delete;

private:
	std::function<bool()> m_Condition;
};

// Waits for a task that runs on its own, on any component.
struct TaskJoin final : TaskAwaiter
{
	explicit TaskJoin(const TaskHandle& inTask) : TaskAwaiter(Phase::Frame), m_Run(inTask.m_Run) {}
	bool await_ready() const;
	void await_suspend(Task::Handle inFrame);

private:
	std::shared_ptr<TaskRun> m_Run;
};

inline TaskJoin operator co_await(const TaskHandle& inTask)
{
	return TaskJoin(inTask);
}

struct Task::promise_type
{
	template <class... Args>
	explicit promise_type(const Args&... inArgs)
	{
		RememberOwner(inArgs...);
	}
	promise_type() = default;

	static void* operator new(std::size_t inSize) { return BlockPool::Take(inSize); }
	static void operator delete(void* inFrame, std::size_t inSize) { BlockPool::Return(inFrame, inSize); }

	Task get_return_object() { return Task(Handle::from_promise(*this)); }
	std::suspend_always initial_suspend() noexcept { return {}; }
	auto final_suspend() noexcept
	{
		struct Finish
		{
			bool await_ready() const noexcept { return false; }
			std::coroutine_handle<> await_suspend(Handle inFrame) const noexcept { return Ended(inFrame); }
			void await_resume() const noexcept {}
		};
		return Finish{};
	}
	void return_void() {}
	void unhandled_exception();

	// Returns what continues: the awaiting task, or the scheduler.
	static std::coroutine_handle<> Ended(Handle inFrame) noexcept;

	// The first argument of a member function is its object.
	template <class First, class... Rest>
	void RememberOwner(const First& inFirst, const Rest&...)
	{
		if constexpr (std::derived_from<First, Trackable>)
		{
			HasOwner = true;
			Owner = Ref<const Trackable>(&inFirst);
		}
	}

	TaskRun* Run = nullptr;
	Handle Waiting; // the task that awaits this one
	bool HasOwner = false;
	Ref<const Trackable> Owner;
};

namespace details
{
struct NestedTask
{
	Task Nested;
	Task::Handle Frame;

	bool await_ready() const noexcept { return !Frame; }
	std::coroutine_handle<> await_suspend(Task::Handle inWaiting);
	void await_resume() const noexcept {}
};
} // namespace details

inline auto Task::operator co_await() &&
{
	const Handle frame = m_Frame;
	return details::NestedTask{std::move(*this), frame};
}

} // namespace engine
