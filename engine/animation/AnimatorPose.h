#pragma once

#include "engine/animation/AnimationStateMachine.h"
#include "engine/animation/Rig.h"
#include "engine/core/SceneObject.h"

namespace engine
{

// Brings an animator's bones to where its machine has them, once somebody looks at one.
class AnimatorPose final : public PoseSource
{
public:
	explicit AnimatorPose(SceneObject& inRoot) : m_Rig(inRoot, true) {}
	~AnimatorPose() { StopWaiting(); }

	void SetMachine(std::shared_ptr<AnimationStateMachine> inMachine);
	// The machine has moved on.
	void Invalidate();
	void ApplyPose() override;

private:
	void AddState(const AnimatorLayer& inLayer, const AnimationStateMachine::Playing& inPlaying, float inWeight);
	void StopWaiting();

	std::shared_ptr<AnimationStateMachine> m_Machine;
	Rig m_Rig;
	bool m_IsOutdated = false;
};

} // namespace engine
