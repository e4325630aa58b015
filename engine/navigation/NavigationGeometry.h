#pragma once

#include "engine/physics/Collider.h"

#include <functional>

namespace engine
{

// Collects the triangles of all static solid colliders as input for the navigation mesh. The filter can exclude some,
// such as doors.
CollisionMesh CollectNavigationGeometry(int inLayerMask, const std::function<bool(const Collider&)>& inIsGround);

} // namespace engine
