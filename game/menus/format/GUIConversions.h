#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/maths/Shapes.h"

namespace engine
{
class UiRect;
}

// Between the HUD's elements and the screen's pixels, whether the HUD has a camera of its own or lies over everything.
namespace GUIConversions
{

engine::Rect GetScreenRectFrom(engine::UiRect& inRect);
void SetScreenPosition(engine::UiRect& outRect, engine::Vector2 inPosition);
void DecomposeMatrix(const engine::Matrix4& inMatrix, engine::Vector3& outScale, engine::Quaternion& outRotation,
                     engine::Vector3& outPosition);

} // namespace GUIConversions
