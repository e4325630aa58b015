#pragma once

#include "engine/core/Component.h"
#include "engine/physics/PhysicsWorld.h"

// Builds the level's navigation mesh (navmesh) from its colliders when the level starts, and generates the cover
// points. Not on clients.
class LevelNavigation final : public engine::Component
{
public:
	// Hits only what stays for the whole match: ignores doors and the barriers of the start areas.
	static std::optional<engine::RayHit> Raycast(const engine::Ray& inRay, float inLength);

	void HandleStarted() override;
	void HandleDestroyed() override;
};
