#pragma once

#include "engine/animation/Animator.h"
#include "game/characters/animation/StateMachineReactions.h"

class HumanAnimator;

// Part of a human's animation, such as movement or grenades, with its animator parameters and states. `HumanAnimator`
// creates the parts and forwards its lifecycle calls to them.
class PartBase : public engine::Trackable
{
public:
	explicit PartBase(HumanAnimator& inHumanAnimator) : m_HumanAnimator(inHumanAnimator) {}

	virtual void OnPartCreated(engine::Animator& inAnimator) { m_Animator = inAnimator; }
	virtual void OnPartDestroyed() {}
	virtual void OnPartEnabled() {}
	virtual void OnPartDisabled() {}
	virtual void OnPartUpdate() {}
	// Selects random variants of the animations. Called before every `OnPartEnabled`.
	virtual void Randomize() {}
	// Adds callbacks for this part's states. Each state can have only one. Called before `OnPartCreated`, without an
	// animator.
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
