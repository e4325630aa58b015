#include "game/hud/markers/MarkSpacing.h"

#include "engine/core/Time.h"
#include "game/hud/markers/IndicatorHUDBase.h"

#include <algorithm>
#include <cmath>
#include <vector>

using engine::Rect;
using engine::Vector2;

namespace
{

constexpr float TOP_SHARE = 0.3f;    // of the screen's height, for the status, the time and the news below it
constexpr float BOTTOM_SHARE = 0.2f; // for the ammunition

// Two marks with their texts and arrows need so much of its width and height; those in sight have no arrows.
constexpr Vector2 AT_BORDER{0.1f, 0.18f};
constexpr Vector2 IN_SIGHT{0.055f, 0.13f};
constexpr Vector2 NAMES{0.09f, 0.05f};

constexpr float PIXELS_PER_STEP = 4.0f;
constexpr float KEPT_DIRECTION = 0.5f;     // how much farther the way may be that a mark has taken before
constexpr float SHARE_PER_SECOND = 1.5f;   // of the screen's height, while a mark slides to another place
constexpr std::int64_t FRAMES_TO_KEEP = 2; // marks are placed one after another, some before who moves away

enum class Kind
{
	Guide, // to what is out of sight
	InSight,
	Name
};

struct Place
{
	const IndicatorHUDBase* Mark; // only compared
	Kind Is;
	std::int64_t Frame = 0;
	Vector2 Point{};
	float Shift = 0.0f; // from where it would be alone
};

// In the order in which they came.
std::vector<Place>& Places()
{
	static std::vector<Place> places;
	const std::int64_t frame = engine::Time::FrameCount();
	std::erase_if(places, [frame](const Place& inPlace) {
		return inPlace.Frame > frame || inPlace.Frame < frame - FRAMES_TO_KEEP;
	});
	return places;
}

bool Touches(Vector2 inPoint, Vector2 inOther, Vector2 inShares)
{
	const Vector2 size = IndicatorHUDBase::ScreenSize();
	const Vector2 way = inPoint - inOther;
	return std::abs(way.X) < size.X * inShares.X && std::abs(way.Y) < size.Y * inShares.Y;
}

// --- Along the border: from the lower left corner to the right, up, left and down again ---

bool IsAtBorder(const Rect& inArea, Vector2 inPoint)
{
	return inPoint.X <= inArea.X + 1.0f || inPoint.X >= inArea.Right() - 1.0f || inPoint.Y <= inArea.Y + 1.0f ||
	       inPoint.Y >= inArea.Top() - 1.0f;
}

float BorderLength(const Rect& inArea)
{
	return 2.0f * (inArea.Width + inArea.Height);
}

float ToBorder(const Rect& inArea, Vector2 inPoint)
{
	const float right = inPoint.X - inArea.X;
	const float up = inPoint.Y - inArea.Y;
	if (up <= 1.0f)
	{
		return right;
	}
	if (inPoint.X >= inArea.Right() - 1.0f)
	{
		return inArea.Width + up;
	}
	return inPoint.Y >= inArea.Top() - 1.0f ? 2.0f * inArea.Width + inArea.Height - right : BorderLength(inArea) - up;
}

Vector2 FromBorder(const Rect& inArea, float inWay)
{
	float way = std::fmod(inWay + BorderLength(inArea), BorderLength(inArea));
	if (way < inArea.Width)
	{
		return {inArea.X + way, inArea.Y};
	}
	way -= inArea.Width;
	if (way < inArea.Height)
	{
		return {inArea.Right(), inArea.Y + way};
	}
	way -= inArea.Height;
	return way < inArea.Width ? Vector2{inArea.Right() - way, inArea.Top()}
	                          : Vector2{inArea.X, inArea.Top() - (way - inArea.Width)};
}

Vector2 Slide(const Rect& inArea, Vector2 inPoint, float inShift)
{
	return IsAtBorder(inArea, inPoint) ? FromBorder(inArea, ToBorder(inArea, inPoint) + inShift)
	                                   : Vector2{std::clamp(inPoint.X + inShift, inArea.X, inArea.Right()), inPoint.Y};
}

// The shortest free one. Whoever has gone one way keeps to it while the other is hardly shorter.
template <class IsFree>
float FindShift(float inLast, float inMost, const IsFree& inIsFree)
{
	const float preferred = inLast < 0.0f ? -1.0f : 1.0f;
	float other = 0.0f; // the free one on the other side
	for (float way = 0.0f; way <= inMost; way += PIXELS_PER_STEP)
	{
		if (inIsFree(preferred * way))
		{
			return preferred * way;
		}
		if (other == 0.0f && inIsFree(-preferred * way))
		{
			other = -preferred * way;
		}
		if (other != 0.0f && way > std::abs(other) * (1.0f + KEPT_DIRECTION))
		{
			return other;
		}
	}
	return other;
}

// Where the mark stands now. The slide says where a shift leads, and the blocker whether another place there is taken
// from it; who came later is none.
template <class Slide, class IsBlocker>
Vector2 Settle(const IndicatorHUDBase& inMark, Kind inKind, const Slide& inSlide, const IsBlocker& inIsBlocker)
{
	std::vector<Place>& places = Places();
	auto own =
	    std::find_if(places.begin(), places.end(), [&inMark](const Place& inPlace) { return inPlace.Mark == &inMark; });
	const bool isNew = own == places.end();
	if (own == places.end())
	{
		own = places.insert(own, {&inMark, inKind});
	}
	else if (own->Is != inKind)
	{
		own->Shift = 0.0f;
	}
	const auto isFree = [&](float inShift) {
		const Vector2 point = inSlide(inShift);
		return std::none_of(places.begin(), places.end(), [&](const Place& inOther) {
			return inOther.Mark != &inMark && inIsBlocker(inOther, &inOther < &*own, point);
		});
	};
	const Vector2 size = IndicatorHUDBase::ScreenSize();
	const float wanted = FindShift(own->Shift, size.X + size.Y, isFree);
	const float step = size.Y * SHARE_PER_SECOND * engine::Time::Delta();
	const float shift = isNew ? wanted : std::clamp(wanted, own->Shift - step, own->Shift + step);
	*own = {&inMark, inKind, engine::Time::FrameCount(), inSlide(shift), shift};
	return own->Point;
}

} // namespace

Rect MarkSpacing::FreeArea()
{
	const Vector2 size = IndicatorHUDBase::ScreenSize();
	const Vector2 least = IndicatorHUDBase::ClampScreenVector({0.0f, 0.0f, 0.0f});
	const Vector2 most = IndicatorHUDBase::ClampScreenVector({size.X, size.Y, 0.0f});
	const float bottom = std::max(least.Y, size.Y * BOTTOM_SHARE);
	const float right = std::min(most.X, size.X - IndicatorHUDBase::ThumbRoom());
	const float top = std::min(most.Y, size.Y * (1.0f - TOP_SHARE));
	return {least.X, bottom, right - least.X, top - bottom};
}

Vector2 MarkSpacing::MakeRoom(const IndicatorHUDBase& inMark, Vector2 inPoint)
{
	const Rect area = FreeArea();
	const Vector2 point{std::clamp(inPoint.X, area.X, area.Right()), std::clamp(inPoint.Y, area.Y, area.Top())};
	return Settle(
	    inMark, Kind::Guide, [&](float inShift) { return Slide(area, point, inShift); },
	    [](const Place& inOther, bool inIsEarlier, Vector2 inPlace) {
		    return (inOther.Is == Kind::InSight || (inOther.Is == Kind::Guide && inIsEarlier)) &&
		           Touches(inPlace, inOther.Point, AT_BORDER);
	    });
}

Vector2 MarkSpacing::StandBeside(const IndicatorHUDBase& inMark, Vector2 inPoint)
{
	return Settle(
	    inMark, Kind::InSight,
	    [&](float inShift) {
		    return inPoint + Vector2{inShift, 0.0f};
	    },
	    [](const Place& inOther, bool inIsEarlier, Vector2 inPlace) {
		    return inOther.Is == Kind::InSight && inIsEarlier && Touches(inPlace, inOther.Point, IN_SIGHT);
	    });
}

Vector2 MarkSpacing::StandAbove(const IndicatorHUDBase& inName, Vector2 inPoint)
{
	return Settle(
	    inName, Kind::Name,
	    [&](float inShift) {
		    return inPoint + Vector2{0.0f, std::abs(inShift)};
	    },
	    [](const Place& inOther, bool inIsEarlier, Vector2 inPlace) {
		    return inOther.Is == Kind::Name && inIsEarlier && Touches(inPlace, inOther.Point, NAMES);
	    });
}
