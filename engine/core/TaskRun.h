#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

namespace engine
{

// A started task: the coroutine, those that it awaits, and the component it runs on. Internal to the engine.
class TaskRun : public std::enable_shared_from_this<TaskRun>
{
public:
	static std::shared_ptr<TaskRun> Start(Component& inHost, Task inTask);

	~TaskRun() { m_Root = Task(); }

	bool IsOver() const { return m_IsOver; }
	// Ends the task now or, if it is executing, at its next wait.
	void Stop();

	// Task scheduler: resumes the tasks that are due in that phase of the frame.
	static void ResumeDue(TaskAwaiter::Phase inPhase);

private:
	friend class TaskAwaiter;
	friend struct TaskJoin;
	friend struct TaskPromise;
	friend struct details::NestedTask;

	void Resume();
	void Finish();
	// The outermost coroutine whose object is destroyed. It ends, together with everything that it awaits.
	Task::Handle OutermostDeadFrame() const;

	Task m_Root;
	Ref<Component> m_Host;
	Task::Handle m_Current; // the innermost coroutine, suspended or executing
	TaskAwaiter* m_Awaiter = nullptr;
	bool m_IsExecuting = false;
	bool m_IsStopped = false;
	bool m_IsOver = false;
	std::vector<std::shared_ptr<TaskRun>> m_Waiters;
};

} // namespace engine
