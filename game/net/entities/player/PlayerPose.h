#pragma once

#include "engine/core/Trackable.h"

namespace engine
{
class Animator;
class SceneObject;
} // namespace engine

class BendModelAccordingAim;
class IB_PlayerState;

namespace NetStateUtils
{

// What a player does, as his state says it: for the body that others see, and for the one that the server hits.
void AnimateAction(engine::Animator& outAnimator, const IB_PlayerState& inState);

} // namespace NetStateUtils

// On the server: moves as others see the player, and carries what of him can be hit.
class PlayerPose final
{
public:
	explicit PlayerPose(engine::SceneObject& outBody);

	// Once a step.
	void Follow(const IB_PlayerState& inState);

private:
	engine::Ref<engine::Animator> m_Animator;
	engine::Ref<BendModelAccordingAim> m_Bend;
};
