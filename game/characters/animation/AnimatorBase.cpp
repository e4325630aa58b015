/*
 * Connects an animator to listeners that want to know when its states begin and end. Watch binds
 * an animator, remembers its controller as the original and builds the StateMachineReactions from
 * the subclass's callbacks; HandleUpdate then polls them. Progress values and script texts from
 * clips take a separate path, straight to the public events.
 */
#include "game/characters/animation/AnimatorBase.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"

using ReactionDefs::AnimatorStateProgress;

namespace
{

// Clips report their progress as a number: 0 at the beginning, 1 at the end.
AnimatorStateProgress ProgressOf(float inValue)
{
	// Compared exactly, so a clip must send precisely 0 or 1 to mark its ends: 0.99 still counts
	// as in progress.
	if (inValue == 0.0f)
	{
		return AnimatorStateProgress::Began;
	}
	return inValue == 1.0f ? AnimatorStateProgress::Ended : AnimatorStateProgress::InProgress;
}

} // namespace

void AnimatorBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Animator", &AnimatorBase::m_Animator);
	outType.Operation("OnCutSceneProgressChanged", &AnimatorBase::OnCutSceneProgressChanged);
	outType.Operation("OnCustomAnimationProgressChanged", &AnimatorBase::OnCustomAnimationProgressChanged);
	outType.Operation("OnScriptEvent", &AnimatorBase::OnScriptEvent);
}

void AnimatorBase::HandleCreated()
{
	// An animator set in the template wins over the one on this object.
	Watch(m_Animator ? m_Animator.Get() : GetComponent<engine::Animator>());
}

void AnimatorBase::SetNewAnimator(engine::Animator* inAnimator)
{
	Watch(inAnimator);
}

void AnimatorBase::Watch(engine::Animator* inAnimator)
{
	m_Animator = inAnimator;
	// Whatever controller the animator has at this moment counts as the original from now on.
	m_AnimatorController = inAnimator != nullptr ? inAnimator->Controller() : nullptr;
	m_IsUsedOriginalAnimator = m_AnimatorController != nullptr;
	m_StateMachineReactions.reset();
	if (inAnimator != nullptr)
	{
		// Calls a virtual method, so a subclass must have its callbacks ready before it runs the
		// base HandleCreated.
		m_StateMachineReactions =
		    std::make_shared<StateMachineReactions>(*inAnimator, GetAnimatorCallbackConfiguration());
	}
}

void AnimatorBase::HandleEnabled()
{
	if (m_StateMachineReactions)
	{
		m_StateMachineReactions->Reset();
	}
}

void AnimatorBase::HandleUpdate()
{
	// Copied, because a listener may switch to another animator.
	if (const std::shared_ptr<StateMachineReactions> reactions = m_StateMachineReactions)
	{
		reactions->HandleAnimatorStateChange();
	}
}

void AnimatorBase::ForceFireStateMachineEvent()
{
	// Copied for the same reason as in HandleUpdate: the reactions must outlive a listener that
	// calls SetNewAnimator.
	if (const std::shared_ptr<StateMachineReactions> reactions = m_StateMachineReactions)
	{
		reactions->ForceFireStateMachineEvent();
	}
}

void AnimatorBase::ReplaceAnimatorController(std::shared_ptr<engine::AnimatorController> inController,
                                             bool inAppliesRootMotion)
{
	const bool isOriginal = inController == nullptr;
	const std::shared_ptr<engine::AnimatorController> target = isOriginal ? m_AnimatorController : inController;
	if (!m_Animator || (target != nullptr && m_Animator->Controller() == target))
	{
		return;
	}
	// States are interrupted while the old controller is still in place, and the reactions are
	// reset only after the new one is set and listeners know of it.
	m_StateMachineReactions->InterruptAll();
	m_Animator->SetController(target);
	m_Animator->SetAppliesRootMotion(inAppliesRootMotion);
	m_IsUsedOriginalAnimator = isOriginal;
	OnAnimatorControllerChanged(isOriginal);
	m_StateMachineReactions->Reset();
	if (isOriginal)
	{
		// Comes last so that the values go to the restored controller.
		RestoreAnimatorValues();
	}
}

void AnimatorBase::SetParameter(int inParameter, float inValue)
{
	if (m_Animator)
	{
		m_Animator->SetFloat(inParameter, inValue);
	}
}

void AnimatorBase::SetParameter(int inParameter, int inValue)
{
	if (m_Animator)
	{
		m_Animator->SetInteger(inParameter, inValue);
	}
}

void AnimatorBase::SetParameter(int inParameter, bool inValue)
{
	if (m_Animator)
	{
		m_Animator->SetBool(inParameter, inValue);
	}
}

void AnimatorBase::OnCutSceneProgressChanged(float inValue)
{
	OnCutSceneChanged(ProgressOf(inValue));
}

void AnimatorBase::OnCustomAnimationProgressChanged(float inValue)
{
	OnCustomAnimationChanged(ProgressOf(inValue));
}

void AnimatorBase::OnScriptEvent(const std::string& inText)
{
	OnCutSceneScriptEvent(inText);
}
