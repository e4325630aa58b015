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

// Base of animation components: calls back when animator states begin and end. Subclasses define the states and their
// callbacks.
class AnimatorBase : public engine::Component
{
public:
	// True if the original controller was restored.
	engine::Event<bool> OnAnimatorControllerChanged;
	engine::Event<ReactionDefs::AnimatorStateProgress> OnCutSceneChanged;
	engine::Event<ReactionDefs::AnimatorStateProgress> OnCustomAnimationChanged;
	engine::Event<const std::string&> OnCutSceneScriptEvent;

	engine::Animator* Animator() const { return m_Animator.Get(); }
	bool IsUsedOriginalAnimator() const { return m_IsUsedOriginalAnimator; }

	// Switches to the animator of another model.
	void SetNewAnimator(engine::Animator* inAnimator);
	// Reports the current state of every layer as begun again, for listeners that have been reset.
	void ForceFireStateMachineEvent();

	// Resets the animation for a respawn.
	virtual void Restart() {}
	virtual void SetParameter(int inParameter, float inValue);
	virtual void SetParameter(int inParameter, int inValue);
	virtual void SetParameter(int inParameter, bool inValue);

	// Called by animation clips.
	void OnCutSceneProgressChanged(float inValue);
	void OnCustomAnimationProgressChanged(float inValue);
	void OnScriptEvent(const std::string& inText);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// nullptr restores the original controller.
	void ReplaceAnimatorController(std::shared_ptr<engine::AnimatorController> inController, bool inAppliesRootMotion);

protected:
	virtual AnimatorCallbacks GetAnimatorCallbackConfiguration() = 0;
	// Sets the parameters again after the original controller was restored.
	virtual void RestoreAnimatorValues() = 0;

private:
	void Watch(engine::Animator* inAnimator);

	engine::Ref<engine::Animator> m_Animator; // nullptr in the template: this object's animator
	std::shared_ptr<StateMachineReactions> m_StateMachineReactions;
	std::shared_ptr<engine::AnimatorController> m_AnimatorController; // the original one
	bool m_IsUsedOriginalAnimator = false;
};
