/*
 * Helpers for screens: coordinate conversions, clearing of lists, and checks for taps and the
 * space bar. The conversions rely on the canvas area's size, which must not be zero when it is the
 * divisor.
 */
#include "game/menus/widgets/UiTools.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/core/text/TextValues.h"

#include <cmath>

namespace Ui::Common::UiTools
{

using DataParsing::FloatToText;

// Moves the origin from the centre to the corner: on a canvas 800 wide, X 200 becomes 200 / 800 +
// 0.5 = 0.75. Depth is dropped. ViewportPointToWorld is the inverse for X and Y.
engine::Vector3 WorldPointToViewportPoint(const engine::Canvas& inCanvas, const engine::Vector3& inPoint)
{
	const engine::Vector2 size = inCanvas.Area().SizeDelta();
	return {inPoint.X / size.X + 0.5f, inPoint.Y / size.Y + 0.5f, 0.0f};
}

engine::Vector3 ViewportPointToWorld(const engine::Canvas& inCanvas, const engine::Vector3& inViewportPoint)
{
	const engine::Vector2 size = inCanvas.Area().SizeDelta();
	return {(inViewportPoint.X - 0.5f) * size.X, (inViewportPoint.Y - 0.5f) * size.Y, 0.0f};
}

engine::Vector2 ViewportSize(engine::UiRect& inRect, const engine::Canvas& inCanvas)
{
	const engine::Vector2 canvas = inCanvas.Area().SizeDelta();
	const engine::Rect local = inRect.Local();
	// The height is measured from the upper edge down, so it is negative here.
	const engine::Vector2 size{local.Width, -local.Height};
	const engine::Vector2 part{size.X / canvas.X, size.Y / canvas.Y};
	engine::Log::Information("Unchanged size " + FloatToText(size.X) + ":" + FloatToText(size.Y));
	engine::Log::Information("Size " + FloatToText(part.X) + ":" + FloatToText(part.Y));
	// Removes the sign of the height. An element of 200 by 150 on a canvas of 800 by 600 is logged
	// as 0.25 and -0.25, but returned as 0.25 and 0.25.
	return {std::abs(part.X), std::abs(part.Y)};
}

engine::Vector2 ViewportSize(const engine::Graphic& inGraphic)
{
	// The canvas is dereferenced without a check, so the graphic must already be on one.
	return ViewportSize(inGraphic.Area(), *inGraphic.Canvas());
}

engine::Canvas* CurrentCanvas(const engine::SceneObject& inObject)
{
	engine::Canvas* canvas = engine::Canvas::Find(inObject);
	if (canvas == nullptr)
	{
		engine::Log::Error("No canvas! (" + inObject.Name() + ")");
	}
	return canvas;
}

void EmptyList(const engine::SceneObject& inList)
{
	// A copy, because detaching the children changes the parent's list during the loop.
	const std::vector<engine::SceneObject*> children = inList.Children();
	for (engine::SceneObject* child : children)
	{
		child->SetActive(false);
		child->SetParent(nullptr);
		child->Destroy();
	}
}

bool IsNewTap(bool inIsBesideElements)
{
	using engine::EventSystem;
	const std::vector<engine::Touch>& touches = engine::Input::Touches();
	if (!touches.empty())
	{
		// While there are touches, the mouse button is not consulted. A second finger makes the
		// count 2, so it is no new tap even though it has just gone down.
		return touches.size() == 1 && touches[0].Phase == engine::TouchPhase::Began &&
		       !(inIsBesideElements && EventSystem::IsPointerOver(touches[0].FingerId));
	}
	return engine::Input::WentDown(engine::KeyCode::MouseLeft) && !(inIsBesideElements && EventSystem::IsPointerOver());
}

bool IsSpacePressed()
{
	return !engine::Input::IsTextInputEnabled() && engine::Input::WentDown(engine::KeyCode::Space);
}

} // namespace Ui::Common::UiTools
