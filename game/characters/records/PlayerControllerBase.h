#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

// How a match places players. PlayerController implements it.
class PlayerControllerBase : public engine::Component
{
public:
	// Raised when the match has placed the body, with its yaw and pitch in degrees. Not raised while moving.
	engine::Event<float, float> OnPlaced;

	// Whether the body can move and look around.
	virtual bool IsReady() const = 0;
	// Turns body and view at once.
	virtual void TurnTo(float inYaw) = 0;
};
