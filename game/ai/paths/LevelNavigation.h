#pragma once

#include "engine/core/Component.h"
#include "engine/physics/PhysicsWorld.h"

// Makes the level's navigation mesh from its colliders when the level begins, where bots are decided, and finds the
// covers on it.
class LevelNavigation final : public engine::Component
{
public:
	// Hits what stands there for the whole match: no door, and no fence of the start.
	static std::optional<engine::RayHit> Raycast(const engine::Ray& inRay, float inLength);

	void HandleStarted() override;
	void HandleDestroyed() override;
};
