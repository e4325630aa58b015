#pragma once

#include "engine/core/Component.h"

class Player_DamageEvent;

// Knocks the mask off a character's head.
class MaskShotHandler : public engine::Component
{
public:
	// Back on the head.
	virtual void Restart() = 0;
	// Off, when a shot to the head was what killed.
	virtual void HandleDeath() = 0;
	// For hits on the dead, and on the living.
	virtual void HandleDamageEvent(Player_DamageEvent& inEvent) = 0;
	virtual void CheckHeadShot(Player_DamageEvent& inEvent) = 0;
};
