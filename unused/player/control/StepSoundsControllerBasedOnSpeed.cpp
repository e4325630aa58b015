/*
 * Feeds the footsteps of the base class with the character controller's velocity as it is, with no
 * component removed, and registers the component by name.
 */
#include "unused/player/control/StepSoundsControllerBasedOnSpeed.h"

#include "engine/core/ComponentType.h"
#include "engine/physics/CharacterController.h"

namespace
{
const engine::Registration<StepSoundsControllerBasedOnSpeed>
    STEP_SOUNDS_BY_SPEED_REGISTRATION("StepSoundsControllerBasedOnSpeed");
} // namespace

engine::Vector3 StepSoundsControllerBasedOnSpeed::GetVelocity() const
{
	return m_CharacterController->Velocity();
}
