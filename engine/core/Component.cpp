#include "engine/core/Component.h"

#include "engine/core/ComponentScheduler.h"
#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/core/TaskRun.h"

namespace engine
{

void Component::Wake()
{
	if (!m_IsCreated && m_Holder->IsActive())
	{
		m_IsCreated = true;
		m_IsWaking = true;
		ComponentScheduler::Guard(*this, [this] { HandleCreated(); });
		m_IsWaking = false;
	}
	UpdateRunning();
}

void Component::UpdateRunning()
{
	const bool isRunning = m_IsCreated && m_IsEnabled && m_Holder->IsActive();
	if (isRunning == m_IsRunning || m_IsWaking)
	{
		return;
	}
	m_IsRunning = isRunning;
	if (isRunning)
	{
		ComponentScheduler::Add(*this);
		ComponentScheduler::Guard(*this, [this] { HandleEnabled(); });
	}
	else
	{
		ComponentScheduler::Remove(*this);
		for (const std::function<void()>& action : std::exchange(m_DisableActions, {}))
		{
			ComponentScheduler::Guard(*this, action);
		}
		ComponentScheduler::Guard(*this, [this] { HandleDisabled(); });
	}
}

void Component::TearDown()
{
	const bool wasCreated = std::exchange(m_IsCreated, false);
	// The callbacks may have enabled it again. From here on it stays disabled.
	UpdateRunning();
	StopTasks();
	if (wasCreated)
	{
		ComponentScheduler::Guard(*this, [this] { HandleDestroyed(); });
		// The callback may have started tasks.
		StopTasks();
	}
	m_IsTornDown = true;
}

void Component::SetEnabled(bool inIsEnabled)
{
	m_IsEnabled = inIsEnabled;
	UpdateRunning();
}

bool Component::IsRunning() const
{
	return m_IsEnabled && m_Holder->IsActive();
}

TaskHandle Component::StartTask(Task inTask)
{
	return TaskHandle(TaskRun::Start(*this, std::move(inTask)));
}

void Component::StopTasks()
{
	const std::vector<std::shared_ptr<TaskRun>> tasks = std::exchange(m_Tasks, {});
	for (const std::shared_ptr<TaskRun>& task : tasks)
	{
		task->Stop();
	}
}

std::string_view Component::TypeName() const
{
	return m_Type->Name();
}

std::string Component::LogName() const
{
	return m_Holder->Name() + " (" + m_Type->Name() + ")";
}

bool Component::Call(std::string_view inOperation, const OperationArgument& inArgument)
{
	const details::Operation* operation = m_Type->FindOperation(inOperation);
	if (operation != nullptr)
	{
		ComponentScheduler::Guard(*this, [&] { operation->Call(*this, inArgument); });
	}
	return operation != nullptr;
}

bool Component::Call(std::string_view inOperation)
{
	return Call(inOperation, OperationArgument{});
}

} // namespace engine
