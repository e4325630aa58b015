#pragma once

#include "engine/core/Component.h"

// Makes the level's navigation mesh from its colliders when the level begins, where bots are decided, and finds the
// covers on it.
class LevelNavigation final : public engine::Component
{
public:
	void HandleStarted() override;
	void HandleDestroyed() override;
};
