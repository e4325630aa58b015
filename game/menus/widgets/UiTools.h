#pragma once

#include "engine/maths/Vector.h"

namespace engine
{
class Canvas;
class Graphic;
class SceneObject;
class UiRect;
} // namespace engine

// Between canvas units, counted from the middle of a canvas, and parts of it, counted from its lower left.
namespace Ui::Common::UiTools
{

engine::Vector3 WorldPointToViewportPoint(const engine::Canvas& inCanvas, const engine::Vector3& inPoint);
engine::Vector3 ViewportPointToWorld(const engine::Canvas& inCanvas, const engine::Vector3& inViewportPoint);
// How much of the canvas an element takes.
engine::Vector2 ViewportSize(engine::UiRect& inRect, const engine::Canvas& inCanvas);
engine::Vector2 ViewportSize(const engine::Graphic& inGraphic);
// None, and a logged error, for an object on no canvas.
engine::Canvas* CurrentCanvas(const engine::SceneObject& inObject);

// Ends all rows or cells. They are gone at the end of the frame, and take no place among new ones before.
void EmptyList(const engine::SceneObject& inList);
// One finger, or the mouse, has just gone down; anywhere, or only where no element is.
bool IsNewTap(bool inIsBesideElements);
// The space bar, where it writes nothing: the largest key for "Press to go on".
bool IsSpacePressed();

} // namespace Ui::Common::UiTools
