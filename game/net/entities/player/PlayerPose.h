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

// Applies the actions in a player's replicated state to an animator: that of the body that clients see, and that of the
// server's hitboxes. Leaves out "POI", which also puts on the mask.
void AnimateAction(engine::Animator& outAnimator, const IB_PlayerState& inState);

} // namespace NetStateUtils

// On the server: a third-person skeleton that moves as clients see the player, and carries the hitboxes.
class PlayerPose final
{
public:
	explicit PlayerPose(engine::SceneObject& outBody);

	// Call it once per simulation step.
	void Follow(const IB_PlayerState& inState);

private:
	engine::Ref<engine::Animator> m_Animator;
	engine::Ref<BendModelAccordingAim> m_Bend;
};
