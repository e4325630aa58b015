#pragma once

#include "engine/core/Component.h"

class BasicBrain;

// Gives access to a character's brain. On the body or below it.
class BrainHolder : public engine::Component
{
public:
	// Returns nullptr before the component is created.
	virtual BasicBrain* GetBrain() const = 0;
};
