#include "engine/ui/FocusNeighbours.h"

#include "engine/core/SceneObject.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

namespace engine
{

namespace
{

// Elements that overlap by less are beside each other. In pixels, like everything below.
constexpr float OVERLAP = 0.5f;

// Position of an element relative to the selected one, along a direction.
struct Way
{
	Selectable* To;
	float Ahead; // distance to its centre
	float Begin; // distance to its near edge
	float End;
	float Aside;   // sideways distance to its nearest part
	float Misses;  // sideways distance to its centre
	bool IsBeside; // in the same row, or the same column
};

struct Span
{
	float Low;
	float High;
	float Middle() const { return 0.5f * (Low + High); }
};

Span Along(const Rect& inArea, bool inIsUpright)
{
	return inIsUpright ? Span{inArea.Y, inArea.Y + inArea.Height} : Span{inArea.X, inArea.X + inArea.Width};
}

// Returns nullopt for elements that are not ahead. An element that extends back past the centre of `inFrom` is above or
// below it, not beside it.
std::optional<Way> WayTo(Selectable& inElement, const Selectable& inFrom, Vector2 inDirection)
{
	const bool isUpright = inDirection.X == 0.0f;
	const float sign = isUpright ? inDirection.Y : inDirection.X;
	const Span from = Along(inFrom.ScreenArea(), isUpright);
	const Span to = Along(inElement.ScreenArea(), isUpright);
	// A row can be a button with buttons inside. From the row, the way to those begins at its centre; from them, left
	// and right also lead back to the row.
	const bool isWithin = inElement.Holder().IsInSubtreeOf(inFrom.Holder());
	const bool isAround = inFrom.Holder().IsInSubtreeOf(inElement.Holder());
	const float edge = isWithin ? from.Middle() : sign > 0.0f ? from.High : from.Low;
	const float ahead = (to.Middle() - edge) * sign;
	const bool isBeyond = (to.Middle() - from.Middle()) * sign >= 0.5f * (to.High - to.Low) - OVERLAP;
	if (ahead <= OVERLAP || (isAround ? isUpright : !isWithin && !isBeyond))
	{
		return std::nullopt;
	}
	const float half = 0.5f * (to.High - to.Low);
	const Span fromAcross = Along(inFrom.ScreenArea(), !isUpright);
	const Span toAcross = Along(inElement.ScreenArea(), !isUpright);
	const float middle = fromAcross.Middle();
	return Way{.To = &inElement,
	           .Ahead = ahead,
	           .Begin = std::max(ahead - half, 0.0f),
	           .End = std::max(ahead - half, 0.0f) + 2.0f * half,
	           .Aside = std::max({toAcross.Low - middle, middle - toAcross.High, 0.0f}),
	           .Misses = std::abs(toAcross.Middle() - middle),
	           .IsBeside = std::min(fromAcross.High, toAcross.High) - std::max(fromAcross.Low, toAcross.Low) > OVERLAP};
}

template <class Order>
Selectable* FirstOf(const std::vector<Way>& inWays, const Order& inOrder)
{
	const auto first = std::min_element(inWays.begin(), inWays.end(),
	                                    [&](const Way& inA, const Way& inB) { return inOrder(inA) < inOrder(inB); });
	return first != inWays.end() ? first->To : nullptr;
}

// The next row is every element that begins before the nearest one ends.
Selectable* FindInNextRow(std::vector<Way> inWays)
{
	float end = std::numeric_limits<float>::max();
	for (const Way& way : inWays)
	{
		end = std::min(end, way.End);
	}
	std::erase_if(inWays, [end](const Way& inWay) { return inWay.Begin >= end - OVERLAP; });
	return FirstOf(inWays,
	               [](const Way& inWay) { return std::pair(std::lround(inWay.Aside), std::lround(inWay.Misses)); });
}

Selectable* FindInSameRow(std::vector<Way> inWays)
{
	if (std::any_of(inWays.begin(), inWays.end(), [](const Way& inWay) { return inWay.IsBeside; }))
	{
		std::erase_if(inWays, [](const Way& inWay) { return !inWay.IsBeside; });
		return FirstOf(inWays, [](const Way& inWay) {
			return std::tuple(std::lround(inWay.Begin), std::lround(inWay.Aside), std::lround(inWay.Misses));
		});
	}
	// The focus must not reach the page's way out while the player looks for more of the page.
	std::erase_if(inWays, [](const Way& inWay) { return inWay.To->Navigation().IsWayOut; });
	return FirstOf(inWays, [](const Way& inWay) {
		constexpr float STRAIGHT = 4.0f; // prefers elements straight ahead
		return inWay.Ahead * inWay.Ahead + STRAIGHT * inWay.Aside * inWay.Aside;
	});
}

} // namespace

bool FocusNeighbours::CanBeSelected(const Selectable& inElement)
{
	return inElement.Navigation().Mode != NavigationMode::None && inElement.CanInteract();
}

bool FocusNeighbours::CanBeReached(const Selectable& inElement)
{
	return CanBeSelected(inElement) && inElement.IsClickable();
}

bool FocusNeighbours::CanBeScrolledTo(const Selectable& inElement, const Selectable& inFrom)
{
	const auto* list = inFrom.GetComponentInParents<ScrollView>();
	return list != nullptr && CanBeSelected(inElement) && list->Hides(UiRect::Get(inElement.Holder()));
}

Selectable* FocusNeighbours::Find(const Selectable& inFrom, Vector2 inDirection)
{
	const KeyDirections& navigation = inFrom.Navigation();
	Selectable* named = (inDirection.X > 0.0f   ? navigation.Right
	                     : inDirection.X < 0.0f ? navigation.Left
	                     : inDirection.Y > 0.0f ? navigation.Up
	                                            : navigation.Down)
	                        .Get();
	if (navigation.Mode != NavigationMode::Automatic || (named != nullptr && CanBeReached(*named)))
	{
		return navigation.Mode != NavigationMode::None ? named : nullptr;
	}
	std::vector<Way> ways;
	for (Selectable* element : Selectable::AllRunning())
	{
		const std::optional<Way> way = element != &inFrom ? WayTo(*element, inFrom, inDirection) : std::nullopt;
		if (way && (CanBeReached(*element) || CanBeScrolledTo(*element, inFrom)))
		{
			ways.push_back(*way);
		}
	}
	return inDirection.X == 0.0f ? FindInNextRow(std::move(ways)) : FindInSameRow(std::move(ways));
}

} // namespace engine
