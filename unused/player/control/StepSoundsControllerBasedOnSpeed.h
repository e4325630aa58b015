#pragma once

#include "game/player/control/StepSounds.h"

// Footsteps at regular distances, in which vertical movement counts, too.
class StepSoundsControllerBasedOnSpeed final : public StepSoundsControllerBasedOnSpeedBase
{
public:
	static void Describe(engine::TypeDescription& outType) { StepSoundsControllerBasedOnSpeedBase::Describe(outType); }

protected:
	engine::Vector3 GetVelocity() const override;
};
