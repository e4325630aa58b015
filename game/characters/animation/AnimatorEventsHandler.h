#pragma once

#include "game/defs/characters/ReactionDefs.h"

#include "engine/animation/StateBehaviour.h"
#include "engine/core/Event.h"

// A script on a state of an animator that tells listeners when the state is entered and left. T says which kind of
// state it is, as the controller file sets it.
template <class T>
class AnimatorEventsHandler : public engine::StateBehaviour
{
public:
	using Progress = ReactionDefs::AnimatorStateProgress;

	// In this order, for each change.
	engine::Event<> OnStateEntered;
	engine::Event<> OnStateExited;
	engine::Event<T> OnStateEnteredTyped;
	engine::Event<T> OnStateExitedTyped;
	engine::Event<Progress> OnStateChanged;
	engine::Event<T, Progress> OnStateChangedTyped;

	// What the typed events report: nothing in particular, unless a subclass reports `m_EventType`.
	virtual T GetEventType() const { return T(); }

	void HandleStateEntered(engine::Animator&, const engine::AnimatorStateInfo&, int) override
	{
		RaiseEvents(OnStateEntered, OnStateEnteredTyped, Progress::Began);
	}
	void HandleStateLeft(engine::Animator&, const engine::AnimatorStateInfo&, int) override
	{
		RaiseEvents(OnStateExited, OnStateExitedTyped, Progress::Ended);
	}

protected:
	T m_EventType{};

private:
	void RaiseEvents(const engine::Event<>& inEvent, const engine::Event<T>& inTypedEvent, Progress inProgress)
	{
		inEvent();
		inTypedEvent(GetEventType());
		OnStateChanged(inProgress);
		OnStateChangedTyped(GetEventType(), inProgress);
	}
};
