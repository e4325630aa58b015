/*
 * Converts a layout's viewport position to a world position and its size to a square, both by the
 * root canvas.
 */
#include "game/hud/touch/TouchLayout.h"

#include "engine/core/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "game/menus/widgets/UiTools.h"
#include "game/settings/controls/TouchControlDescriptor.h"

void InputSystem::TouchControls::TouchLayout::Place(engine::UiRect& outRect,
                                                    const Settings::TouchControlDescriptor& inDescriptor)
{
	const engine::Canvas* canvas = engine::Canvas::Find(outRect.Holder());
	if (inDescriptor.IsHiddenFromConfig() || canvas == nullptr)
	{
		return;
	}
	const engine::Canvas& root = canvas->RootCanvas();
	const engine::Vector2 place = inDescriptor.Position();
	outRect.Holder().SetLocalPosition(Ui::Common::UiTools::ViewportPointToWorld(root, {place.X, place.Y, 0.0f}));
	// Size is a fraction of the canvas height, so 0.2 on a height of 1000 gives a square with
	// sides of 200.
	const float side = root.Area().Size().Y * inDescriptor.Size();
	outRect.SetSize({side, side});
}
