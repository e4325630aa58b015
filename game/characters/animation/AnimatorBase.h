#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/characters/animation/StateMachineReactions.h"

#include <memory>
#include <string>

namespace engine
{
class Animator;
class AnimatorController;
} // namespace engine

// Stands between an animator and those who follow its states: whoever derives from it says who hears of which state.
class AnimatorBase : public engine::Component
{
public:
	// True: the controller that it began with plays again.
	engine::Event<bool> OnAnimatorControllerChanged;
	engine::Event<ReactionDefs::AnimatorStateProgress> OnCutSceneChanged;
	engine::Event<ReactionDefs::AnimatorStateProgress> OnCustomAnimationChanged;
	engine::Event<const std::string&> OnCutSceneScriptEvent;

	engine::Animator* Animator() const { return m_Animator.Get(); }
	bool IsUsedOriginalAnimator() const { return m_IsUsedOriginalAnimator; }

	// Another model's animator, in place of the present one.
	void SetNewAnimator(engine::Animator* inAnimator);
	// None: the one that it began with.
	void ReplaceAnimatorController(std::shared_ptr<engine::AnimatorController> inController, bool inAppliesRootMotion);
	// Every layer's state begins once more, for listeners that have forgotten where they were.
	void ForceFireStateMachineEvent();

	// Back to a fresh body's animation.
	virtual void Restart() {}
	virtual void SetParameter(int inParameter, float inValue);
	virtual void SetParameter(int inParameter, int inValue);
	virtual void SetParameter(int inParameter, bool inValue);

	// What clips call.
	void OnCutSceneProgressChanged(float inValue);
	void OnCustomAnimationProgressChanged(float inValue);
	void OnScriptEvent(const std::string& inText);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

protected:
	virtual AnimatorCallbacks GetAnimatorCallbackConfiguration() = 0;
	// Writes the present values into a controller that begins anew.
	virtual void RestoreAnimatorValues() = 0;

private:
	void Watch(engine::Animator* inAnimator);

	engine::Ref<engine::Animator> m_Animator; // none in the template: the one on this object
	std::shared_ptr<StateMachineReactions> m_StateMachineReactions;
	std::shared_ptr<engine::AnimatorController> m_AnimatorController; // the one that it began with
	bool m_IsUsedOriginalAnimator = false;
};
