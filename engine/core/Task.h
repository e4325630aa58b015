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
struct TaskPromise;

// A coroutine for work that takes several frames, started on a component with `StartTask`. It runs immediately up to
// its first wait. It ends early when its component is destroyed or the component's object is deactivated, and when the
// object whose member function it is gets destroyed. Arguments are values, `Ref`s or shared pointers: a plain reference
// would dangle after the first wait. Its locals may outlive a destroyed object by a frame, so their destructors must
// not refer to it.
//
// Inside: co_await NextFrame(), Seconds(2.0f), RealSeconds(..), Until(condition), NextPhysicsStep(), EndOfFrame(),
// another Task, or the handle of a running one. A TaskOf returns a value. GCC 12 destroys some temporaries in an
// expression with a co_await twice: braced lists, conditional values, lambdas. Store them in a variable first;
// tools/check-tasks finds them.
class [[nodiscard]] Task
{
public:
	struct promise_type;

	// Handle of a coroutine's frame, whatever the coroutine returns.
	class Handle
	{
	public:
		Handle() = default;
		template <class Promise>
		Handle(std::coroutine_handle<Promise> inFrame) : m_Frame(inFrame), m_Promise(&inFrame.promise())
		{
		}

		operator std::coroutine_handle<>() const { return m_Frame; }
		explicit operator bool() const { return m_Promise != nullptr; }
		TaskPromise& promise() const { return *m_Promise; }

	private:
		std::coroutine_handle<> m_Frame;
		TaskPromise* m_Promise = nullptr;
	};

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
			std::coroutine_handle<>(m_Frame).destroy();
		}
	}

	// Awaiting a task runs it inside the awaiting one, which continues in the frame in which it ends.
	auto operator co_await() &&;

protected:
	explicit Task(Handle inFrame) : m_Frame(inFrame) {}

	Handle m_Frame;

private:
	friend class TaskRun;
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

// What the frames of all tasks contain.
struct TaskPromise
{
	using Handle = Task::Handle;

	template <class... Args>
	explicit TaskPromise(const Args&... inArgs)
	{
		RememberOwner(inArgs...);
	}
	TaskPromise() = default;

	static void* operator new(std::size_t inSize) { return BlockPool::Take(inSize); }
	static void operator delete(void* inFrame, std::size_t inSize) { BlockPool::Return(inFrame, inSize); }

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

struct Task::promise_type : TaskPromise
{
	using TaskPromise::TaskPromise;

	Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
	void return_void() {}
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

// A task with a result: `const int count = co_await CountClients(side);`. The result is Result() if the task fails, or
// if the object whose member function it is gets destroyed.
template <class Result>
class [[nodiscard]] TaskOf : public Task
{
public:
	struct promise_type : TaskPromise
	{
		using TaskPromise::TaskPromise;

		TaskOf get_return_object() { return TaskOf(std::coroutine_handle<promise_type>::from_promise(*this)); }
		void return_value(Result inValue) { Value = std::move(inValue); }

		Result Value{};
	};

	auto operator co_await() &&
	{
		struct Awaiter : details::NestedTask
		{
			Result await_resume() { return std::move(static_cast<promise_type&>(Frame.promise()).Value); }
		};
		const Handle frame = m_Frame;
		return Awaiter{{std::move(*this), frame}};
	}

private:
	using Task::Task;
};

} // namespace engine
