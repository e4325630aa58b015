#include "unused/presentation/cameras/SceneProfiles.h"

namespace SceneProfiles
{

engine::Task IProfile::Start()
{
	return Change(Work::Start, State::Enabling, State::Enabled, OnStarted);
}

engine::Task IProfile::Stop()
{
	return Change(Work::Stop, State::Disabling, State::Disabled, OnStopped);
}

engine::Task IProfile::Resume()
{
	return Change(Work::Resume, State::Resuming, State::Enabled, OnResumed);
}

engine::Task IProfile::Suspend()
{
	return Change(Work::Suspend, State::Suspending, State::Suspended, OnSuspended);
}

engine::Task IProfile::Change(Work inWork, State inWorking, State inEnd, engine::Event<IProfile&>& inEvent)
{
	m_ActualState = inWorking;
	co_await Do(inWork);
	if (m_ActualState == inWorking)
	{
		m_ActualState = inEnd;
		inEvent(*this);
	}
}

void IProfile::Cancel()
{
	DoCancel();
	m_ActualState = State::Disabled;
}

const ActionProfileBase::Action& ActionProfileBase::ActionFor(Work inWork) const
{
	switch (inWork)
	{
	case Work::Start:
		return m_StartAction;
	case Work::Stop:
		return m_StopAction;
	case Work::Resume:
		return m_ResumeAction;
	default:
		return m_SuspendAction;
	}
}

void ActionProfileBase::DoCancel()
{
	if (m_CancelAction != nullptr)
	{
		m_CancelAction();
	}
}

} // namespace SceneProfiles
