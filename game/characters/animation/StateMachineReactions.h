#pragma once

#include "game/defs/characters/ReactionDefs.h"

#include <unordered_map>
#include <vector>

namespace engine
{
class Animator;
}

// Who hears of which of an animator's states, by the hash of the state's full path.
class AnimatorCallbacks
{
public:
	// A state has one listener; a second one is an error.
	void Add(int inState, ReactionDefs::OnAnimatorStateChangedDelegate inCallback);
	// None for a state that nobody listens to.
	const ReactionDefs::OnAnimatorStateChangedDelegate* Find(int inState) const;

private:
	std::unordered_map<int, ReactionDefs::OnAnimatorStateChangedDelegate> m_Callbacks;
};

// Tells when an animator's layers go from one state to another. A state begins with the transition that leads to it.
class StateMachineReactions
{
public:
	StateMachineReactions(engine::Animator& inAnimator, AnimatorCallbacks inActions);

	// Once a frame.
	void HandleAnimatorStateChange();
	// All states count as new from now on.
	void Reset();
	// Every layer's state begins once more, though nothing has changed.
	void ForceFireStateMachineEvent();
	void InterruptAll();

private:
	void FireAll(ReactionDefs::AnimatorStateProgress inProgress) const;
	void FireEventStateChanged(int inState, ReactionDefs::AnimatorStateProgress inProgress) const;

	engine::Ref<engine::Animator> m_Animator;
	std::vector<int> m_PreviousStates; // one a layer
	AnimatorCallbacks m_Actions;
};
