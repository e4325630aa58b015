#pragma once

#include "engine/core/Component.h"

class BasicBrain;

// Where a body has its brain: on the body itself or below.
class BrainHolder : public engine::Component
{
public:
	// None before the component is created.
	virtual BasicBrain* GetBrain() const = 0;
};
