#pragma once

#include "engine/core/Component.h"

namespace engine
{

class NavigationMesh;
class NavigationPath;

// Obstacle avoidance: while enabled, paths are bent around this place if there is room, unless they start or end in it.
class PathObstacle final : public Component
{
public:
	static void Describe(TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

	// Called by PathSeeker.
	static void BendPath(const NavigationMesh& inMesh, NavigationPath& ioPath);

private:
	float m_Radius = 0.75f; // metres, including the radius of passing agents
};

} // namespace engine
