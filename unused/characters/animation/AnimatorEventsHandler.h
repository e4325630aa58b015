#pragma once

#include "game/defs/characters/ReactionDefs.h"

#include "engine/animation/StateBehaviour.h"
#include "engine/core/Event.h"

// State machine behaviour that raises events when an animator state is entered and left. T is the kind of state, as set
// in the controller file.
template <class T>
class AnimatorEventsHandler : public engine::StateBehaviour
{
public:
	using Progress = ReactionDefs::AnimatorStateProgress;

	// Raised in this order for each change.
	engine::Event<> OnStateEntered;
	engine::Event<> OnStateExited;
	engine::Event<T> OnStateEnteredTyped;
	engine::Event<T> OnStateExitedTyped;
	engine::Event<Progress> OnStateChanged;
	engine::Event<T, Progress> OnStateChangedTyped;

	// Argument of the typed events: T(), unless a subclass returns `m_EventType`.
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
