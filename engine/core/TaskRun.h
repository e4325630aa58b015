#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

namespace engine
{

// A started task: the coroutine and those it waits inside of, and whom they run on. For the layer alone.
class TaskRun : public std::enable_shared_from_this<TaskRun>
{
public:
	static std::shared_ptr<TaskRun> Start(Component& inHost, Task inTask);

	~TaskRun() { m_Root = Task(); }

	bool IsOver() const { return m_IsOver; }
	// Ends it now, or, while it runs, at its next wait.
	void Stop();

	// Resumes whoever is due in that phase of the frame.
	static void ResumeDue(TaskAwaiter::Phase inPhase);

private:
	friend class TaskAwaiter;
	friend struct TaskJoin;
	friend struct Task::promise_type;
	friend struct details::NestedTask;

	void Resume();
	void Finish();
	// The outermost coroutine whose object has died; it ends, and with it all that it waits for.
	Task::Handle OutermostDeadFrame() const;

	Task m_Root;
	Ref<Component> m_Host;
	Task::Handle m_Current; // the innermost frame: the one that sleeps or runs
	TaskAwaiter* m_Awaiter = nullptr;
	bool m_IsExecuting = false;
	bool m_IsStopped = false;
	bool m_IsOver = false;
	std::vector<std::shared_ptr<TaskRun>> m_Waiters;
};

} // namespace engine
