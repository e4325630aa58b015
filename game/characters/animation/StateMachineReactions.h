#pragma once

#include "game/defs/characters/ReactionDefs.h"

#include <unordered_map>
#include <vector>

namespace engine
{
class Animator;
}

// Callbacks for animator states, by the hash of the state's full path.
class AnimatorCallbacks
{
public:
	// Throws if the state already has a callback.
	void Add(int inState, ReactionDefs::OnAnimatorStateChangedDelegate inCallback);
	// Returns nullptr if the state has no callback.
	const ReactionDefs::OnAnimatorStateChangedDelegate* Find(int inState) const;

private:
	std::unordered_map<int, ReactionDefs::OnAnimatorStateChangedDelegate> m_Callbacks;
};

// Calls back when an animator's layers change their state. A state begins with the transition that leads to it.
class StateMachineReactions
{
public:
	StateMachineReactions(engine::Animator& inAnimator, AnimatorCallbacks inActions);

	// Call it once a frame.
	void HandleAnimatorStateChange();
	// Discards the known states, so that the current ones are reported as new.
	void Reset();
	// Reports the current state of every layer as begun again.
	void ForceFireStateMachineEvent();
	void InterruptAll();

private:
	void FireAll(ReactionDefs::AnimatorStateProgress inProgress) const;
	void FireEventStateChanged(int inState, ReactionDefs::AnimatorStateProgress inProgress) const;

	engine::Ref<engine::Animator> m_Animator;
	std::vector<int> m_PreviousStates; // one per layer
	AnimatorCallbacks m_Actions;
};
