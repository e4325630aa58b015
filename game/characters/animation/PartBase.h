#pragma once

#include "engine/animation/Animator.h"
#include "game/characters/animation/StateMachineReactions.h"

class HumanAnimator;

// One group of what a human's animation can do, with the animator's parameters and states that belong to it. Parts are
// made by their human animator, which passes its own life cycle on to them.
class PartBase : public engine::Trackable
{
public:
	explicit PartBase(HumanAnimator& inHumanAnimator) : m_HumanAnimator(inHumanAnimator) {}

	virtual void OnPartCreated(engine::Animator& inAnimator) { m_Animator = inAnimator; }
	virtual void OnPartDestroyed() {}
	virtual void OnPartEnabled() {}
	virtual void OnPartDisabled() {}
	virtual void OnPartUpdate() {}
	// Before every `OnPartEnabled`: other variations of the same movements.
	virtual void Randomize() {}
	// Adds the states that this part listens to; no other part may add one of them. There is no animator yet.
	virtual void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) = 0;

protected:
	void SetParameter(int inParameter, float inValue) const
	{
		if (m_Animator)
		{
			m_Animator->SetFloat(inParameter, inValue);
		}
	}
	void SetParameter(int inParameter, int inValue) const
	{
		if (m_Animator)
		{
			m_Animator->SetInteger(inParameter, inValue);
		}
	}
	void SetParameter(int inParameter, bool inValue) const
	{
		if (m_Animator)
		{
			m_Animator->SetBool(inParameter, inValue);
		}
	}

	HumanAnimator& m_HumanAnimator;
	engine::Ref<engine::Animator> m_Animator;
};
