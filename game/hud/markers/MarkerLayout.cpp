#include "game/hud/markers/MarkerLayout.h"

#include "engine/core/Time.h"
#include "game/hud/markers/IndicatorHUDBase.h"
#include "game/hud/markers/MarkerExclusionArea.h"

#include <algorithm>
#include <cmath>
#include <vector>

using engine::Rect;
using engine::Vector2;

namespace
{

constexpr float BOTTOM_SHARE = 0.2f; // fraction of screen height, for the ammo display
constexpr float ABOVE_AMMUNITION = 0.13f;

// Half size of a marker with its text and arrow, as fractions of the screen's width and height. Markers in view have no
// arrow.
constexpr Vector2 AT_BORDER{0.05f, 0.09f};
constexpr Vector2 IN_SIGHT{0.0275f, 0.065f};
constexpr Vector2 NAMES{0.032f, 0.025f};
// Fractions of the screen width: the distance between the centres of two markers that slide past each other, and the
// length of the detour before and behind the other marker.
constexpr float PASSING = 0.055f;
constexpr float DETOUR_LENGTH = 0.0825f;

constexpr Vector2 HEAD{0.3f, 0.6f};   // area of a head below its name, metres
constexpr Vector2 BODY{0.35f, 2.1f};  // area of an enemy below the name, metres
constexpr float MAX_NAME_LIFT = 0.2f; // fraction of screen height; higher names look unrelated
constexpr float NEARER = 1.5f;        // size ratio between two classes of distance

constexpr float PIXELS_PER_STEP = 4.0f;
constexpr float DIRECTION_HYSTERESIS = 0.5f; // hysteresis: allowed extra distance in the last direction
constexpr float SHARE_PER_SECOND = 1.5f;     // speed of sliding markers, in screen heights
constexpr std::int64_t FRAMES_TO_KEEP = 2;   // some markers may not be updated yet

enum class Kind
{
	Guide, // off-screen marker
	InSight,
	Name
};

struct Place
{
	const IndicatorHUDBase* Mark; // only compared
	Kind Is;
	std::int64_t Frame = 0;
	Vector2 Point{};
	float Shift = 0.0f;          // offset from the position without other markers
	Vector2 Aside{};             // displacement out of exclusion areas
	float PixelsPerMetre = 0.0f; // only for nameplates
	bool IsEnemy = false;
};

// Oldest first. Drops markers that are no longer updated.
std::vector<Place>& Places()
{
	static std::vector<Place> places;
	const std::int64_t frame = engine::Time::FrameCount();
	std::erase_if(places, [frame](const Place& inPlace) {
		return inPlace.Frame > frame || inPlace.Frame < frame - FRAMES_TO_KEEP;
	});
	return places;
}

Vector2 Reach(Kind inKind)
{
	const Vector2 share = inKind == Kind::Guide ? AT_BORDER : inKind == Kind::InSight ? IN_SIGHT : NAMES;
	const Vector2 size = IndicatorHUDBase::ScreenSize();
	return {size.X * share.X, size.Y * share.Y};
}

bool Touches(Vector2 inPoint, Kind inKind, const Place& inOther)
{
	const Vector2 room = Reach(inKind) + Reach(inOther.Is);
	const Vector2 way = inPoint - inOther.Point;
	return std::abs(way.X) < room.X && std::abs(way.Y) < room.Y;
}

// Returns the same number for characters that are about equally far away.
int SizeClass(float inPixelsPerMetre)
{
	return static_cast<int>(std::floor(std::log(std::max(inPixelsPerMetre, 1.0f)) / std::log(NEARER)));
}

bool CoversHead(Vector2 inName, const Place& inOther)
{
	const Vector2 room = Reach(Kind::Name) + HEAD * inOther.PixelsPerMetre;
	const float below = inOther.Point.Y - std::abs(inOther.Shift) - inName.Y;
	return std::abs(inName.X - inOther.Point.X) < room.X && below > 0.0f && below < room.Y;
}

// Adds the areas in which a marker of this half size would cover an enemy.
void AddEnemies(const std::vector<Place>& inPlaces, Vector2 inReach, std::vector<Rect>& outTaken)
{
	for (const Place& place : inPlaces)
	{
		if (place.IsEnemy)
		{
			const float beside = BODY.X * place.PixelsPerMetre + inReach.X;
			const float feet = place.Point.Y - std::abs(place.Shift) - BODY.Y * place.PixelsPerMetre - inReach.Y;
			const float top = place.Point.Y + Reach(Kind::Name).Y + inReach.Y;
			outTaken.push_back({place.Point.X - beside, feet, 2.0f * beside, top - feet});
		}
	}
}

Vector2 Towards(Vector2 inFrom, Vector2 inTo, float inStep)
{
	const Vector2 way = inTo - inFrom;
	const float length = way.Length();
	return length > inStep ? inFrom + way * (inStep / length) : inTo;
}

// --- Avoiding notices, hints and buttons ---

bool IsFree(const std::vector<Rect>& inTaken, Vector2 inPoint)
{
	return std::none_of(inTaken.begin(), inTaken.end(), [&](const Rect& inRect) { return inRect.Contains(inPoint); });
}

// Returns the nearest free point in the area, or inPoint if there is none.
Vector2 FindFreePoint(const std::vector<Rect>& inTaken, Vector2 inPoint, const Rect& inArea)
{
	if (IsFree(inTaken, inPoint))
	{
		return inPoint;
	}
	// The nearest free point lies on an edge of a taken area or of inArea, or where two edges cross.
	std::vector<float> columns{inPoint.X, inArea.X, inArea.Right() - 1.0f};
	std::vector<float> rows{inPoint.Y, inArea.Y, inArea.Top() - 1.0f};
	for (const Rect& rect : inTaken)
	{
		columns.insert(columns.end(), {rect.X - 1.0f, rect.Right()});
		rows.insert(rows.end(), {rect.Y - 1.0f, rect.Top()});
	}
	Vector2 best = inPoint;
	float least = IndicatorHUDBase::ScreenSize().SquaredLength();
	for (const float column : columns)
	{
		for (const float row : rows)
		{
			const Vector2 place{column, row};
			const float way = (place - inPoint).SquaredLength();
			if (way < least && inArea.Contains(place) && IsFree(inTaken, place))
			{
				best = place;
				least = way;
			}
		}
	}
	return best;
}

// --- Positions along the border, counter-clockwise from the lower left corner ---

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

// Returns the shortest shift to a free position, or 0 if there is none. Hysteresis: keeps the last direction unless the
// other one is much shorter.
template <class IsFree>
float FindShift(float inLast, float inMost, const IsFree& inIsFree)
{
	const float preferred = inLast < 0.0f ? -1.0f : 1.0f;
	float other = 0.0f; // smallest possible shift in the other direction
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
		if (other != 0.0f && way > std::abs(other) * (1.0f + DIRECTION_HYSTERESIS))
		{
			return other;
		}
	}
	return other;
}

// Returns the direction towards the centre of the screen, which changes gradually in the corners. Returns up for points
// that are not at the border.
Vector2 Inwards(const Rect& inArea, Vector2 inPoint, float inCorner)
{
	const float corner = std::min({inCorner, 0.4f * inArea.Width, 0.4f * inArea.Height}); // less in flat windows
	const Vector2 way{std::clamp(inPoint.X, inArea.X + corner, inArea.Right() - corner) - inPoint.X,
	                  std::clamp(inPoint.Y, inArea.Y + corner, inArea.Top() - corner) - inPoint.Y};
	return IsAtBorder(inArea, inPoint) ? way * (1.0f / way.Length()) : Vector2{0.0f, 1.0f};
}

// Leads a marker that slides along the border around the markers that it has to pass.
Vector2 AvoidMarkers(const std::vector<Place>& inPlaces, const Place& inOwn, Vector2 inPoint)
{
	const float room = IndicatorHUDBase::ScreenSize().X * PASSING;
	const float length = IndicatorHUDBase::ScreenSize().X * DETOUR_LENGTH;
	const Vector2 inwards = Inwards(MarkerLayout::FreeArea(), inPoint, length);
	Vector2 point = inPoint;
	for (const Place& other : inPlaces)
	{
		const bool isInTheWay = other.Is == Kind::InSight || (other.Is == Kind::Guide && &other < &inOwn);
		const Vector2 way = point - other.Point;
		const float in = Dot(way, inwards);
		const float along = (way.SquaredLength() - in * in) / (length * length);
		// The detour is larger around a marker that is a little farther in.
		const float left = (room - std::min(in, 0.0f)) * (1.0f - along) - std::max(in, 0.0f);
		if (isInTheWay && in > -room && left > 0.0f)
		{
			point = point + inwards * left;
		}
	}
	return point;
}

// Returns the current position of the marker, which slides gradually to a free one. inSlide returns the position for a
// shift. inIsBlocker returns whether another marker blocks a position; its second argument is whether that marker is
// older.
template <class Slide, class IsBlocker>
Vector2 PlaceMarker(const IndicatorHUDBase& inMark, Kind inKind, const Slide& inSlide, const IsBlocker& inIsBlocker,
                    float inPixelsPerMetre = 0.0f, bool inIsEnemy = false)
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
	// Nameplates are part of the world, behind all notices. Markers in view first leave the taken areas, then look for
	// room among the other markers.
	std::vector<Rect> taken;
	if (inKind != Kind::Name)
	{
		taken = MarkerExclusionArea::AvoidedAreas(Reach(inKind));
		AddEnemies(places, Reach(inKind), taken);
	}
	const Vector2 alone = inSlide(0.0f);
	const Vector2 aside =
	    inKind == Kind::InSight ? FindFreePoint(taken, alone, MarkerLayout::FreeArea()) - alone : Vector2{};
	const auto isFree = [&](float inShift) {
		const Vector2 point = inSlide(inShift) + aside;
		if (!IsFree(taken, point))
		{
			return false;
		}
		return std::none_of(places.begin(), places.end(), [&](const Place& inOther) {
			return inOther.Mark != &inMark && inIsBlocker(inOther, &inOther < &*own, point);
		});
	};
	const Vector2 size = IndicatorHUDBase::ScreenSize();
	const float wanted = FindShift(own->Shift, inKind == Kind::Name ? size.Y * MAX_NAME_LIFT : size.X + size.Y, isFree);
	const float step = size.Y * SHARE_PER_SECOND * engine::Time::Delta();
	const float shift = isNew ? wanted : std::clamp(wanted, own->Shift - step, own->Shift + step);
	own->Aside = isNew ? aside : Towards(own->Aside, aside, step);
	own->Is = inKind;
	own->Frame = engine::Time::FrameCount();
	own->Point = inSlide(shift) + own->Aside;
	if (inKind == Kind::Guide)
	{
		own->Point = AvoidMarkers(places, *own, own->Point);
	}
	own->Shift = shift;
	own->PixelsPerMetre = inPixelsPerMetre;
	own->IsEnemy = inIsEnemy;
	return own->Point;
}

} // namespace

Rect MarkerLayout::FreeArea()
{
	const Vector2 size = IndicatorHUDBase::ScreenSize();
	const Vector2 least = IndicatorHUDBase::ClampScreenVector({0.0f, 0.0f, 0.0f});
	const Vector2 most = IndicatorHUDBase::ClampScreenVector({size.X, size.Y, 0.0f});
	const float bottom = std::max(least.Y, size.Y * BOTTOM_SHARE);
	const float right = std::min(most.X, size.X - IndicatorHUDBase::TouchControlsWidth());
	const float top = std::min(most.Y, size.Y * HIGHEST);
	return {least.X, bottom, right - least.X, top - bottom};
}

Vector2 MarkerLayout::FindFreeOffset(engine::SceneObject& inPart, float inHighest)
{
	const Rect place = IndicatorHUDBase::PlaceOnScreen(inPart);
	const Vector2 reach{0.5f * place.Width, 0.5f * place.Height};
	const Vector2 size = IndicatorHUDBase::ScreenSize();
	const float bottom = size.Y * ABOVE_AMMUNITION + reach.Y;
	const Rect area{reach.X, bottom, size.X - place.Width, size.Y * inHighest - bottom};
	return FindFreePoint(MarkerExclusionArea::AvoidedAreas(reach, &inPart), place.Center(), area) - place.Center();
}

Vector2 MarkerLayout::PlaceOffScreenMarker(const IndicatorHUDBase& inMark, Vector2 inPoint)
{
	const Rect area = FreeArea();
	const Vector2 point{std::clamp(inPoint.X, area.X, area.Right()), std::clamp(inPoint.Y, area.Y, area.Top())};
	return PlaceMarker(
	    inMark, Kind::Guide, [&](float inShift) { return Slide(area, point, inShift); },
	    [](const Place& inOther, bool inIsEarlier, Vector2 inPlace) {
		    return (inOther.Is == Kind::InSight || (inOther.Is == Kind::Guide && inIsEarlier)) &&
		           Touches(inPlace, Kind::Guide, inOther);
	    });
}

Vector2 MarkerLayout::PlaceVisibleMarker(const IndicatorHUDBase& inMark, Vector2 inPoint)
{
	return PlaceMarker(
	    inMark, Kind::InSight,
	    [&](float inShift) {
		    return inPoint + Vector2{inShift, 0.0f};
	    },
	    [](const Place& inOther, bool inIsEarlier, Vector2 inPlace) {
		    return inOther.Is == Kind::InSight && inIsEarlier && Touches(inPlace, Kind::InSight, inOther);
	    });
}

Vector2 MarkerLayout::PlaceNameplate(const IndicatorHUDBase& inName, Vector2 inPoint, float inHighest,
                                     float inPixelsPerMetre, bool inIsEnemy)
{
	return PlaceMarker(
	    inName, Kind::Name,
	    [&](float inShift) {
		    const float above = inHighest - inPoint.Y - std::abs(inShift); // negative: no room
		    return inPoint + Vector2{0.0f, above < 0.0f ? above : std::abs(inShift)};
	    },
	    [&](const Place& inOther, bool inIsEarlier, Vector2 inPlace) {
		    if (inOther.Is != Kind::Name)
		    {
			    return !inIsEnemy && Touches(inPlace, Kind::Name, inOther);
		    }
		    // An enemy's name stays above their head; a teammate's name makes way for it.
		    if (inIsEnemy != inOther.IsEnemy)
		    {
			    return !inIsEnemy && Touches(inPlace, Kind::Name, inOther);
		    }
		    const int nearer = SizeClass(inOther.PixelsPerMetre) - SizeClass(inPixelsPerMetre);
		    return (nearer > 0 || (nearer == 0 && inIsEarlier)) &&
		           (Touches(inPlace, Kind::Name, inOther) || (nearer > 0 && CoversHead(inPlace, inOther)));
	    },
	    inPixelsPerMetre, inIsEnemy);
}
