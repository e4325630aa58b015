#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

// Sends enemies in waves.
// STAND-IN: sends nobody yet.
class EnemyRespawner : public engine::Component
{
public:
	// The share of the wave that is neither waiting nor alive any more.
	engine::Event<float> OnProgressChanged;
};
