#pragma once

#include "engine/maths/Vector.h"

#include <array>

namespace engine
{
class Camera;
class Canvas;
class Image;
class UiRect;
} // namespace engine

namespace Tipvane
{

class Tooltip;
class TooltipStyle;
class TooltipTrigger;

// Where a tooltip opens: beside its element, at the pointer, or at an edge of the canvas.
enum class TipPosition
{
	TopRightCorner = 0,
	BottomRightCorner = 1,
	TopLeftCorner = 2,
	BottomLeftCorner = 3,
	MouseTopRightCorner = 4,
	MouseBottomRightCorner = 5,
	MouseTopLeftCorner = 6,
	MouseBottomLeftCorner = 7,
	TopMiddle = 8,
	BottomMiddle = 9,
	RightMiddle = 10,
	LeftMiddle = 11,
	MouseTopMiddle = 12,
	MouseBottomMiddle = 13,
	MouseRightMiddle = 14,
	MouseLeftMiddle = 15,
	CanvasTopMiddle = 16,
	CanvasBottomMiddle = 17
};

// Which corners of a tooltip lie outside the screen, and which position is better then.
struct TooltipOverflow
{
	bool TopRightCorner = false;
	bool TopLeftCorner = false;
	bool BottomRightCorner = false;
	bool BottomLeftCorner = false;

	bool IsAny() const { return TopRightCorner || TopLeftCorner || BottomRightCorner || BottomLeftCorner; }
	TipPosition SuggestNewPosition(TipPosition inPosition) const;
};

class TooltipExtensions
{
public:
	// Lower left, upper left, upper right, lower right.
	using Corners = std::array<engine::Vector3, 4>;

	// Places the tooltip beside its trigger, or elsewhere if it wouldn't fit on the screen.
	static void SetPosition(Tooltip& outTooltip, const TooltipTrigger& inTrigger, const engine::Canvas& inCanvas,
	                        const engine::Camera* inCamera);
	static void SetPosition(Tooltip& outTooltip, TipPosition inPosition, const TooltipStyle& inStyle,
	                        const Corners& inTriggerCorners, engine::Image* outBackground, engine::UiRect& outRect,
	                        const engine::Canvas& inCanvas, const engine::Camera* inCamera);
};

} // namespace Tipvane
