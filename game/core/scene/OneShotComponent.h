#pragma once

#include "engine/core/Component.h"

// An action that other components trigger once.
class OneShotComponent : public engine::Component
{
public:
	virtual void DoOneShot() = 0;
};
