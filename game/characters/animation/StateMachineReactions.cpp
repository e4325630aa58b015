#include "game/characters/animation/StateMachineReactions.h"

#include "engine/animation/Animator.h"

#include <stdexcept>
#include <string>

using ReactionDefs::AnimatorStateProgress;

void AnimatorCallbacks::Add(int inState, ReactionDefs::OnAnimatorStateChangedDelegate inCallback)
{
	if (!m_Callbacks.emplace(inState, std::move(inCallback)).second)
	{
		throw std::invalid_argument("Animator state " + std::to_string(inState) + " already has a callback");
	}
}

const ReactionDefs::OnAnimatorStateChangedDelegate* AnimatorCallbacks::Find(int inState) const
{
	const auto found = m_Callbacks.find(inState);
	return found != m_Callbacks.end() ? &found->second : nullptr;
}

StateMachineReactions::StateMachineReactions(engine::Animator& inAnimator, AnimatorCallbacks inActions)
    : m_Animator(inAnimator), m_Actions(std::move(inActions))
{
	Reset();
}

void StateMachineReactions::Reset()
{
	m_PreviousStates.assign(m_Animator ? m_Animator->LayerCount() : 0, 0);
}

void StateMachineReactions::HandleAnimatorStateChange()
{
	if (!m_Animator || !m_Animator->IsEnabled())
	{
		return;
	}
	// A callback may reset the list or destroy the animator.
	for (std::size_t i = 0; i < m_PreviousStates.size() && m_Animator; ++i)
	{
		const int next = m_Animator->NextState(static_cast<int>(i)).FullPathHash;
		const int state = next != 0 ? next : m_Animator->CurrentState(static_cast<int>(i)).FullPathHash;
		const int previous = m_PreviousStates[i];
		if (state != previous)
		{
			m_PreviousStates[i] = state;
			FireEventStateChanged(previous, AnimatorStateProgress::Ended);
			FireEventStateChanged(state, AnimatorStateProgress::Began);
		}
	}
}

void StateMachineReactions::ForceFireStateMachineEvent()
{
	FireAll(AnimatorStateProgress::Began);
}

void StateMachineReactions::InterruptAll()
{
	FireAll(AnimatorStateProgress::Interrupted);
}

void StateMachineReactions::FireAll(AnimatorStateProgress inProgress) const
{
	const std::vector<int> states = m_PreviousStates;
	for (const int state : states)
	{
		FireEventStateChanged(state, inProgress);
	}
}

void StateMachineReactions::FireEventStateChanged(int inState, AnimatorStateProgress inProgress) const
{
	if (const ReactionDefs::OnAnimatorStateChangedDelegate* callback = m_Actions.Find(inState))
	{
		(*callback)(inProgress);
	}
}
