#pragma once

#include "engine/core/Component.h"

namespace engine
{

class NavigationMesh;
class NavigationPath;

// While it is switched on, paths lead around this place where there is room. Whose path begins or ends here walks in
// and out.
class PathObstacle final : public Component
{
public:
	static void Describe(TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

	// For the path search alone.
	static void BendPath(const NavigationMesh& inMesh, NavigationPath& ioPath);

private:
	float m_Radius = 0.75f; // metres: of whoever stands here, and of whoever passes him
};

} // namespace engine
