#pragma once

#include "engine/animation/AnimatorMachine.h"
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

	void SetMachine(std::shared_ptr<AnimatorMachine> inMachine);
	// The machine has moved on.
	void Outdate();
	void ApplyPose() override;

private:
	void AddState(const AnimatorLayer& inLayer, const AnimatorMachine::Playing& inPlaying, float inWeight);
	void StopWaiting();

	std::shared_ptr<AnimatorMachine> m_Machine;
	Rig m_Rig;
	bool m_IsOutdated = false;
};

} // namespace engine
