#include "game/menus/tooltips/TooltipPlacement.h"

#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "game/menus/tooltips/TooltipManager.h"
#include "game/menus/tooltips/TooltipTrigger.h"

namespace Tipvane
{

namespace
{

using engine::Vector2;
using engine::Vector3;
using Corners = TooltipExtensions::Corners;
using SpriteMember = std::shared_ptr<engine::Sprite> TooltipStyle::*;

// Anchor is a point of the element, from 0 at its left or lower edge to 1 at the opposite one. Pivot is the point of
// the tooltip that is placed there. TipDirection is the direction of the offset by the tip's length.
struct Placement
{
	TipPosition Position;
	TipPosition AtPointer; // same position relative to the pointer
	Vector2 Anchor;
	Vector2 Pivot;
	Vector2 TipDirection;
	SpriteMember Background;
};

using enum TipPosition;
constexpr Placement PLACEMENTS[] = {
    {TopRightCorner, MouseTopRightCorner, {1, 1}, {0, 0}, {-1, -1}, &TooltipStyle::bottomLeftCorner},
    {BottomRightCorner, MouseBottomRightCorner, {1, 0}, {0, 1}, {-1, 1}, &TooltipStyle::topLeftCorner},
    {TopLeftCorner, MouseTopLeftCorner, {0, 1}, {1, 0}, {1, -1}, &TooltipStyle::bottomRightCorner},
    {BottomLeftCorner, MouseBottomLeftCorner, {0, 0}, {1, 1}, {1, 1}, &TooltipStyle::topRightCorner},
    {TopMiddle, MouseTopMiddle, {0.5f, 1}, {0.5f, 0}, {0, -1}, &TooltipStyle::topMiddle},
    {BottomMiddle, MouseBottomMiddle, {0.5f, 0}, {0.5f, 1}, {0, 1}, &TooltipStyle::bottomMiddle},
    {RightMiddle, MouseRightMiddle, {1, 0.5f}, {0, 0.5f}, {-1, 0}, &TooltipStyle::rightMiddle},
    {LeftMiddle, MouseLeftMiddle, {0, 0.5f}, {1, 0.5f}, {1, 0}, &TooltipStyle::leftMiddle},
    {CanvasTopMiddle, CanvasTopMiddle, {0.5f, 1}, {0.5f, 1}, {0, -1}, &TooltipStyle::topMiddle},
    {CanvasBottomMiddle, CanvasBottomMiddle, {0.5f, 0}, {0.5f, 0}, {0, 1}, &TooltipStyle::bottomMiddle},
};

const Placement& Find(TipPosition inPosition)
{
	for (const Placement& placement : PLACEMENTS)
	{
		if (placement.Position == inPosition || placement.AtPointer == inPosition)
		{
			return placement;
		}
	}
	return PLACEMENTS[0];
}

bool IsOfCanvas(TipPosition inPosition)
{
	return inPosition == CanvasTopMiddle || inPosition == CanvasBottomMiddle;
}

// Screen edges that a tooltip exceeds with both corners of that side.
enum Edge : unsigned
{
	TOP = 1,
	BOTTOM = 2,
	LEFT = 4,
	RIGHT = 8
};

struct Rule
{
	TipPosition Position;
	unsigned Edges; // applies if the tooltip exceeds all of these
	TipPosition Better;
};

// The first matching rule applies.
constexpr Rule RULES[] = {
    {TopRightCorner, TOP | RIGHT, BottomLeftCorner},
    {TopRightCorner, TOP, BottomRightCorner},
    {TopRightCorner, RIGHT, TopLeftCorner},
    {BottomRightCorner, BOTTOM | RIGHT, TopLeftCorner},
    {BottomRightCorner, BOTTOM, TopRightCorner},
    {BottomRightCorner, RIGHT, BottomLeftCorner},
    {TopLeftCorner, TOP | LEFT, BottomRightCorner},
    {TopLeftCorner, TOP, BottomLeftCorner},
    {TopLeftCorner, LEFT, TopRightCorner},
    {BottomLeftCorner, BOTTOM | LEFT, TopRightCorner},
    {BottomLeftCorner, BOTTOM, TopLeftCorner},
    {BottomLeftCorner, LEFT, BottomRightCorner},
    {TopMiddle, TOP | RIGHT, BottomLeftCorner},
    {TopMiddle, TOP | LEFT, BottomRightCorner},
    {TopMiddle, TOP, BottomMiddle},
    {TopMiddle, RIGHT, LeftMiddle},
    {TopMiddle, LEFT, RightMiddle},
    {BottomMiddle, BOTTOM | RIGHT, TopLeftCorner},
    {BottomMiddle, BOTTOM | LEFT, TopRightCorner},
    {BottomMiddle, BOTTOM, TopMiddle},
    {BottomMiddle, RIGHT, LeftMiddle},
    {BottomMiddle, LEFT, RightMiddle},
    {RightMiddle, RIGHT | TOP, BottomLeftCorner},
    {RightMiddle, RIGHT | BOTTOM, TopLeftCorner},
    {RightMiddle, RIGHT, LeftMiddle},
    {RightMiddle, TOP, BottomMiddle},
    {RightMiddle, BOTTOM, TopMiddle},
    {LeftMiddle, LEFT | TOP, BottomRightCorner},
    {LeftMiddle, LEFT | BOTTOM, TopRightCorner},
    {LeftMiddle, LEFT, RightMiddle},
    {LeftMiddle, TOP, BottomMiddle},
    {LeftMiddle, BOTTOM, TopMiddle},
};

Corners CornersOf(const engine::Bounds& inBounds)
{
	const Vector3& c = inBounds.Center;
	const Vector3& e = inBounds.HalfExtents;
	return {Vector3{c.X - e.X, c.Y - e.Y, c.Z - e.Z}, Vector3{c.X - e.X, c.Y + e.Y, c.Z - e.Z},
	        Vector3{c.X + e.X, c.Y + e.Y, c.Z - e.Z}, Vector3{c.X + e.X, c.Y - e.Y, c.Z - e.Z}};
}

Corners CornersOf(const TooltipTrigger& inTrigger, const engine::Canvas& inCanvas, const engine::Camera* inCamera)
{
	if (IsOfCanvas(inTrigger.tipPosition))
	{
		return inCanvas.Area().WorldCorners();
	}
	if (engine::UiRect* rect = engine::UiRect::Find(inTrigger.Holder()))
	{
		return rect->WorldCorners();
	}
	const auto* renderer = inTrigger.GetComponent<engine::Renderer>();
	const auto* collider = inTrigger.GetComponent<engine::Collider>();
	const bool takesRenderer =
	    TooltipManager::Instance()->positionBounds == PositionBounds::Renderer || collider == nullptr;
	Corners corners{};
	if (takesRenderer ? renderer != nullptr : true)
	{
		corners = CornersOf(takesRenderer ? renderer->Bounds() : collider->Bounds());
	}
	if (inCanvas.Mode() != engine::CanvasMode::Camera && inCamera != nullptr)
	{
		for (Vector3& corner : corners)
		{
			corner = inCamera->WorldToScreen(corner);
		}
	}
	return corners;
}

// In world coordinates of the canvas.
Vector3 PointerPlace(const engine::Canvas& inCanvas, const engine::Camera* inCamera)
{
	const Vector2 pointer = engine::Input::MousePosition();
	if (inCanvas.Mode() == engine::CanvasMode::Camera && inCamera != nullptr)
	{
		return inCamera->ScreenToWorld({pointer.X, pointer.Y, inCanvas.PlaneDistance()});
	}
	return {pointer.X, pointer.Y, 0.0f};
}

TooltipOverflow FindOverflow(engine::UiRect& inRect, const engine::Canvas& inCanvas)
{
	const Corners corners = inRect.WorldCorners();
	const auto isOut = [&inCanvas](const Vector3& inCorner) {
		const Vector2 place = inCanvas.WorldToScreen(inCorner);
		const bool isInside = place.X >= 0.0f && place.X < static_cast<float>(engine::Screen::Width()) &&
		                      place.Y >= 0.0f && place.Y < static_cast<float>(engine::Screen::Height());
		return !isInside;
	};
	return {.TopRightCorner = isOut(corners[2]),
	        .TopLeftCorner = isOut(corners[1]),
	        .BottomRightCorner = isOut(corners[3]),
	        .BottomLeftCorner = isOut(corners[0])};
}

} // namespace

TipPosition TooltipOverflow::SuggestNewPosition(TipPosition inPosition) const
{
	const unsigned edges =
	    (TopLeftCorner && TopRightCorner ? TOP : 0u) | (BottomLeftCorner && BottomRightCorner ? BOTTOM : 0u) |
	    (TopLeftCorner && BottomLeftCorner ? LEFT : 0u) | (TopRightCorner && BottomRightCorner ? RIGHT : 0u);
	const Placement& present = Find(inPosition);
	for (const Rule& rule : RULES)
	{
		if (rule.Position == present.Position && (edges & rule.Edges) == rule.Edges)
		{
			return inPosition == present.Position ? rule.Better : Find(rule.Better).AtPointer;
		}
	}
	return inPosition;
}

void TooltipExtensions::SetPosition(Tooltip& outTooltip, const TooltipTrigger& inTrigger,
                                    const engine::Canvas& inCanvas, const engine::Camera* inCamera)
{
	if (!outTooltip.TooltipStyle || !outTooltip.RectTransform)
	{
		return;
	}
	engine::Layout::Rebuild(*outTooltip.SceneObject);
	const Corners corners = CornersOf(inTrigger, inCanvas, inCamera);
	const auto place = [&](TipPosition inPosition) {
		SetPosition(outTooltip, inPosition, *outTooltip.TooltipStyle, corners, outTooltip.BackgroundImage.Get(),
		            *outTooltip.RectTransform, inCanvas, inCamera);
	};
	place(inTrigger.tipPosition);
	if (TooltipManager::Instance()->overflowProtection)
	{
		const TooltipOverflow overflow = FindOverflow(*outTooltip.RectTransform, inCanvas);
		if (overflow.IsAny())
		{
			place(overflow.SuggestNewPosition(inTrigger.tipPosition));
		}
	}
}

void TooltipExtensions::SetPosition(Tooltip& outTooltip, TipPosition inPosition, const TooltipStyle& inStyle,
                                    const Corners& inTriggerCorners, engine::Image* outBackground,
                                    engine::UiRect& outRect, const engine::Canvas& inCanvas,
                                    const engine::Camera* inCamera)
{
	const Placement& placement = Find(inPosition);
	const Corners& c = inTriggerCorners;
	const Vector3 beside = c[0] + (c[3] - c[0]) * placement.Anchor.X + (c[1] - c[0]) * placement.Anchor.Y;
	const bool isAtPointer = inPosition != placement.Position;
	if (IsOfCanvas(inPosition))
	{
		outRect.SetAnchors(placement.Pivot, placement.Pivot);
	}
	outRect.SetPivot(placement.Pivot);
	outTooltip.SceneObject->SetPosition(isAtPointer ? PointerPlace(inCanvas, inCamera) : beside);
	outRect.SetAnchoredPosition(outRect.AnchoredPosition() +
	                            placement.TipDirection * static_cast<float>(inStyle.tipOffset));
	if (outBackground != nullptr)
	{
		outBackground->SetSprite(inStyle.*placement.Background);
	}
}

} // namespace Tipvane
