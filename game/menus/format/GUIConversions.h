#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/maths/Shapes.h"

namespace engine
{
class UiRect;
}

// Convert between UI rectangles and screen pixels. The HUD may have its own camera or be a screen-space overlay.
namespace GUIConversions
{

engine::Rect GetScreenRectFrom(engine::UiRect& inRect);
void SetScreenPosition(engine::UiRect& outRect, engine::Vector2 inPosition);
void DecomposeMatrix(const engine::Matrix4& inMatrix, engine::Vector3& outScale, engine::Quaternion& outRotation,
                     engine::Vector3& outPosition);

} // namespace GUIConversions
