#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

#include <functional>
#include <string>

// Sets of objects in a scene that are switched together. They have a name and a priority, so that a controller can hold
// several and change from one to the next.
namespace SceneProfiles
{

class IProfile
{
public:
	enum class State
	{
		Disabling = 0,
		Disabled = 1,
		Enabling = 2,
		Enabled = 3,
		Suspending = 4,
		Suspended = 5,
		Resuming = 6
	};
	enum class RequestedState
	{
		Disabled = 0,
		Enabled = 1,
		Suspended = 2
	};

	engine::Event<IProfile&> OnStarted;
	engine::Event<IProfile&> OnStopped;
	engine::Event<IProfile&> OnResumed;
	engine::Event<IProfile&> OnSuspended;

	IProfile(int inPriority, std::string inName) : m_Priority(inPriority), m_Name(std::move(inName)) {}
	virtual ~IProfile() = default;

	// Start, Stop, Resume and Suspend don't check the current state. A later call overrides one in progress. The
	// profile must outlive the task.
	virtual engine::Task Start();
	virtual engine::Task Stop();
	virtual engine::Task Resume();
	virtual engine::Task Suspend();
	// Disables the profile immediately, without raising an event.
	virtual void Cancel();
	virtual bool IsSuspendable() const = 0;

	int Priority() const { return m_Priority; }
	const std::string& Name() const { return m_Name; }
	State ActualState() const { return m_ActualState; }
	RequestedState Requested() const { return m_RequestedState; }
	void SetRequested(RequestedState inState) { m_RequestedState = inState; }

	auto operator<=>(const IProfile& inOther) const { return m_Priority <=> inOther.m_Priority; }

protected:
	enum class Work
	{
		Start,
		Stop,
		Resume,
		Suspend
	};

	virtual engine::Task Do(Work inWork) = 0;
	virtual void DoCancel() = 0;

private:
	engine::Task Change(Work inWork, State inWorking, State inEnd, engine::Event<IProfile&>& inEvent);

	int m_Priority;
	std::string m_Name;
	State m_ActualState = State::Disabled;
	RequestedState m_RequestedState = RequestedState::Disabled;
};

// Enables one list of objects or components, and disables the other.
template <class Object>
class SwitchingProfile : public IProfile
{
public:
	using Objects = std::vector<engine::Ref<Object>>;

	SwitchingProfile(Objects inOn, Objects inOff, int inPriority, std::string inName)
	    : IProfile(inPriority, std::move(inName)), m_BehaviorsOn(std::move(inOn)), m_BehaviorsOff(std::move(inOff))
	{
	}

	bool IsSuspendable() const override { return true; }

protected:
	engine::Task Do(Work inWork) override
	{
		const bool isOn = inWork == Work::Start || inWork == Work::Resume;
		Switch(m_BehaviorsOn, isOn);
		Switch(m_BehaviorsOff, !isOn);
		co_return;
	}
	void DoCancel() override { Switch(m_BehaviorsOn, false); }

private:
	static void SwitchOne(engine::SceneObject& outObject, bool inIsOn) { outObject.SetActive(inIsOn); }
	static void SwitchOne(engine::Component& outComponent, bool inIsOn) { outComponent.SetEnabled(inIsOn); }
	static void Switch(const Objects& inObjects, bool inIsOn)
	{
		for (const engine::Ref<Object>& object : inObjects)
		{
			if (object)
			{
				SwitchOne(*object, inIsOn);
			}
		}
	}

	Objects m_BehaviorsOn;
	Objects m_BehaviorsOff;
};
using SceneObjectProfile = SwitchingProfile<engine::SceneObject>;
template <class Behavior>
using BehaviorProfile = SwitchingProfile<Behavior>;

class ActionProfileBase : public IProfile
{
public:
	using Action = std::function<engine::Task()>;

	ActionProfileBase(Action inStart, Action inStop, Action inResume, Action inSuspend, std::function<void()> inCancel,
	                  int inPriority, std::string inName)
	    : IProfile(inPriority, std::move(inName)), m_StartAction(std::move(inStart)), m_StopAction(std::move(inStop)),
	      m_ResumeAction(std::move(inResume)), m_SuspendAction(std::move(inSuspend)),
	      m_CancelAction(std::move(inCancel))
	{
	}

	bool IsSuspendable() const override { return m_SuspendAction != nullptr; }

protected:
	void DoCancel() override;
	const Action& ActionFor(Work inWork) const;

private:
	Action m_StartAction;
	Action m_StopAction;
	Action m_ResumeAction;
	Action m_SuspendAction;
	std::function<void()> m_CancelAction;
};

// Runs tasks on a component and waits for them.
template <class OwnerType>
class ActionProfile final : public ActionProfileBase
{
public:
	template <class... Rest>
	explicit ActionProfile(OwnerType& inOwner, Rest&&... inRest)
	    : ActionProfileBase(std::forward<Rest>(inRest)...), m_Owner(&inOwner)
	{
	}

	OwnerType* Owner() const { return m_Owner.Get(); }

protected:
	engine::Task Do(Work inWork) override
	{
		const Action& action = ActionFor(inWork);
		if (action != nullptr && m_Owner)
		{
			const engine::TaskHandle running = m_Owner->StartTask(action());
			co_await running;
		}
	}

private:
	engine::Ref<OwnerType> m_Owner;
};

} // namespace SceneProfiles
