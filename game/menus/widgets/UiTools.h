#pragma once

#include "engine/maths/Vector.h"

namespace engine
{
class Canvas;
class Graphic;
class SceneObject;
class UiRect;
} // namespace engine

// Conversions between canvas units, measured from the centre of a canvas, and viewport coordinates from 0 to 1,
// measured from its lower left corner.
namespace Ui::Common::UiTools
{

engine::Vector3 WorldPointToViewportPoint(const engine::Canvas& inCanvas, const engine::Vector3& inPoint);
engine::Vector3 ViewportPointToWorld(const engine::Canvas& inCanvas, const engine::Vector3& inViewportPoint);
// Returns the size of an element as a fraction of the canvas.
engine::Vector2 ViewportSize(engine::UiRect& inRect, const engine::Canvas& inCanvas);
engine::Vector2 ViewportSize(const engine::Graphic& inGraphic);
// Returns nullptr and logs an error if the object is on no canvas.
engine::Canvas* CurrentCanvas(const engine::SceneObject& inObject);

// Destroys all rows or cells. They exist until the end of the frame, but are detached now, so that the layout ignores
// them.
void EmptyList(const engine::SceneObject& inList);
// Whether a single finger or the left mouse button has just gone down. inIsBesideElements: only outside all elements.
bool IsNewTap(bool inIsBesideElements);
// Whether the space bar was pressed, unless text is being entered. For screens that say "Press to continue".
bool IsSpacePressed();

} // namespace Ui::Common::UiTools
