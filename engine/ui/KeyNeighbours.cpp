#include "engine/ui/KeyNeighbours.h"

#include "engine/core/SceneObject.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiRect.h"

#include <algorithm>

namespace engine
{

namespace
{

using KeyNeighbours::CanBeReached;

// How much a way aside is longer than one straight ahead, squared.
constexpr float STRAIGHT = 4.0f;
// What lies before any part of a wide element is straight ahead of it, too. This much of its way aside still counts, so
// of several the middle one is next.
constexpr float BEFORE_A_PART = 0.01f;
// What one is worth that lies before no part of the element: a row goes on past a gap rather than down to the next one.
constexpr float OFF_LINE = 0.25f;
// What one that lies more aside than ahead is worth.
constexpr float ASIDE = 0.25f;

// The middle of an element along a direction, and its nearest part across it: a wide one lies ahead of all that is over
// it.
Vector2 NearestAcross(const Rect& inArea, Vector2 inFrom, Vector2 inDirection)
{
	Vector2 place = inArea.Center();
	if (inDirection.X == 0.0f)
	{
		place.X = std::clamp(inFrom.X, inArea.X, inArea.X + inArea.Width);
	}
	else
	{
		place.Y = std::clamp(inFrom.Y, inArea.Y, inArea.Y + inArea.Height);
	}
	return place;
}

// What reaches back past an element's middle stands over or under it, not beside it. A row and its buttons do neither.
bool IsBeyond(const Selectable& inElement, const Selectable& inFrom, Vector2 inDirection)
{
	const Rect area = inElement.ScreenArea();
	const float half = 0.5f * (inDirection.X == 0.0f ? area.Height : area.Width);
	return Dot(area.Center() - inFrom.ScreenArea().Center(), inDirection) >= half ||
	       inElement.Holder().IsBelow(inFrom.Holder()) || inFrom.Holder().IsBelow(inElement.Holder());
}

// Up and down lead to the next row, though it has nothing straight ahead: not over it to what is farther away anyway.
Selectable* FindInRowBetween(const Selectable& inFrom, Selectable& inFound, Vector2 inDirection)
{
	const Rect area = inFrom.ScreenArea();
	const Vector2 edge = area.Center() + inDirection * (area.Height * 0.5f);
	const Rect found = inFound.ScreenArea();
	const float end = Dot(found.Center() - edge, inDirection) - found.Height * 0.5f;
	Selectable* best = &inFound;
	float bestWay = (NearestAcross(found, edge, inDirection) - edge).SquaredLength();
	for (Selectable* element : Selectable::AllRunning())
	{
		const Rect place = element->ScreenArea();
		const float way = (NearestAcross(place, edge, inDirection) - edge).SquaredLength();
		const float middle = Dot(place.Center() - edge, inDirection);
		if (way < bestWay && middle > 0.0f && middle + place.Height * 0.5f <= end && CanBeReached(*element))
		{
			best = element;
			bestWay = way;
		}
	}
	return best;
}

// Whoever looks for more of a page to the left or right must not come to where it is left.
bool LeadsAwayAside(const Selectable& inElement, const Selectable& inFrom, Vector2 inDirection)
{
	const Rect area = inElement.ScreenArea();
	const Rect from = inFrom.ScreenArea();
	const bool isInRow = area.Y < from.Y + from.Height && from.Y < area.Y + area.Height;
	return inElement.Navigation().IsWayOut && inDirection.X != 0.0f && !isInRow;
}

} // namespace

bool KeyNeighbours::CanBeSelected(const Selectable& inElement)
{
	return inElement.Navigation().Mode != NavigationMode::None && inElement.CanInteract();
}

bool KeyNeighbours::CanBeReached(const Selectable& inElement)
{
	return CanBeSelected(inElement) && inElement.IsInReach();
}

bool KeyNeighbours::CanBeScrolledTo(const Selectable& inElement, const Selectable& inFrom)
{
	const auto* list = inFrom.GetComponentInParents<ScrollView>();
	return list != nullptr && CanBeSelected(inElement) && list->Hides(UiRect::Get(inElement.Holder()));
}

Selectable* KeyNeighbours::Find(const Selectable& inFrom, Vector2 inDirection)
{
	const Navigation& navigation = inFrom.Navigation();
	if (navigation.Mode == NavigationMode::Explicit)
	{
		return (inDirection.X > 0.0f   ? navigation.Right
		        : inDirection.X < 0.0f ? navigation.Left
		        : inDirection.Y > 0.0f ? navigation.Up
		                               : navigation.Down)
		    .Get();
	}
	if (navigation.Mode == NavigationMode::None)
	{
		return nullptr;
	}
	// From the edge, or what lies below a wide element's middle would be nearer than what stands beside it. A button
	// within a row is reached from the row's middle.
	const Rect area = inFrom.ScreenArea();
	const Vector2 edge = area.Center() + Vector2{inDirection.X * area.Width * 0.5f, inDirection.Y * area.Height * 0.5f};
	const float halfAcross = 0.5f * (inDirection.X == 0.0f ? area.Width : area.Height);
	Selectable* best = nullptr;
	float bestScore = 0.0f;
	for (Selectable* element : Selectable::AllRunning())
	{
		const Vector2 from = element->Holder().IsBelow(inFrom.Holder()) ? area.Center() : edge;
		const Vector2 way = NearestAcross(element->ScreenArea(), from, inDirection) - from;
		const float along = Dot(way, inDirection);
		float aside = way.SquaredLength() - along * along;
		const bool isInLine = aside <= halfAcross * halfAcross;
		if (isInLine)
		{
			aside *= BEFORE_A_PART;
		}
		const bool isAhead = along * along >= aside;
		const float worth = !isAhead ? ASIDE : isInLine ? 1.0f : OFF_LINE;
		// Near ones that lie straight ahead.
		const float score = along > 0.0f ? worth * along / (along * along + STRAIGHT * aside) : 0.0f;
		if (element != &inFrom && score > bestScore && IsBeyond(*element, inFrom, inDirection) &&
		    !LeadsAwayAside(*element, inFrom, inDirection) &&
		    (CanBeReached(*element) || CanBeScrolledTo(*element, inFrom)))
		{
			best = element;
			bestScore = score;
		}
	}
	return best != nullptr && inDirection.X == 0.0f ? FindInRowBetween(inFrom, *best, inDirection) : best;
}

} // namespace engine
