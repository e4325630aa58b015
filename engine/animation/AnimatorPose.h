#pragma once

#include "engine/animation/AnimationStateMachine.h"
#include "engine/animation/Rig.h"
#include "engine/core/SceneObject.h"

namespace engine
{

// Applies an animator's pose to its bones. Lazy: computed only when one of them is read.
class AnimatorPose final : public PoseSource
{
public:
	explicit AnimatorPose(SceneObject& inRoot) : m_Rig(inRoot, true) {}
	~AnimatorPose() { DetachFromBones(); }

	void SetMachine(std::shared_ptr<AnimationStateMachine> inMachine);
	// Call it after each step of the state machine.
	void Invalidate();
	void ApplyPose() override;

private:
	void AddState(const AnimatorLayer& inLayer, const AnimationStateMachine::Playing& inPlaying, float inWeight);
	void DetachFromBones();

	std::shared_ptr<AnimationStateMachine> m_Machine;
	Rig m_Rig;
	bool m_IsDirty = false;
};

} // namespace engine
