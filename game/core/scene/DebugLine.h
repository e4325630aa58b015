#pragma once

#include "engine/maths/Shapes.h"
#include "engine/maths/Vector.h"

// A thin line through the level that stays for a while, for whoever looks for a fault in aiming.
void DrawDebugLine(const engine::Vector3& inFrom, const engine::Vector3& inTo, const engine::Color& inColor);
