#pragma once

#include "engine/maths/Shapes.h"
#include "engine/maths/Vector.h"

// Shows a thin line in the level for a while, to debug aiming.
void DrawDebugLine(const engine::Vector3& inFrom, const engine::Vector3& inTo, const engine::Color& inColor);
