#pragma once

#include "engine/physics/Collider.h"

#include <functional>

namespace engine
{

// The surface of all solid colliders that stand still. The filter may leave out others, such as doors.
CollisionMesh CollectNavigationGeometry(int inLayerMask, const std::function<bool(const Collider&)>& inIsGround);

} // namespace engine
