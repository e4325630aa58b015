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

constexpr float BOTTOM_SHARE = 0.2f; // of the screen's height, for the ammunition
constexpr float ABOVE_AMMUNITION = 0.13f;

// How far a mark reaches to each side with its text and arrow, of its width and height; those in sight have no arrows.
constexpr Vector2 AT_BORDER{0.05f, 0.09f};
constexpr Vector2 IN_SIGHT{0.0275f, 0.065f};
constexpr Vector2 NAMES{0.032f, 0.025f};
// Of the screen's width, between the middles of two marks that slide past each other, and on how much of the way before
// and behind the other one makes a bow round it.
constexpr float PASSING = 0.055f;
constexpr float BOW = 0.0825f;

constexpr Vector2 HEAD{0.3f, 0.6f};  // metres beside and below a name that the names of those behind leave free
constexpr Vector2 BODY{0.35f, 2.1f}; // metres beside and below an enemy's name that no mark lies on
constexpr float HIGHEST_LIFT = 0.2f; // of the screen's height: farther up nobody knows whose name it is
constexpr float NEARER = 1.5f;       // so many times as large is somebody who is clearly nearer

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
	float Shift = 0.0f;          // from where it would be alone
	Vector2 Aside{};             // out of the notices' way
	float PixelsPerMetre = 0.0f; // of a name
	bool IsEnemy = false;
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

// The same for all who are about as far away.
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

// Where marks would lie on an enemy.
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

// --- Round notices, hints and buttons ---

bool IsFree(const std::vector<Rect>& inTaken, Vector2 inPoint)
{
	return std::none_of(inTaken.begin(), inTaken.end(), [&](const Rect& inRect) { return inRect.Contains(inPoint); });
}

// The nearest free point in the area, or the same one when there is none.
Vector2 MakeWay(const std::vector<Rect>& inTaken, Vector2 inPoint, const Rect& inArea)
{
	if (IsFree(inTaken, inPoint))
	{
		return inPoint;
	}
	// It lies on an edge of one of them or of the area, or where two edges cross.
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

// Towards the middle of the screen, turning little by little in its corners; up from what is not at the border.
Vector2 Inwards(const Rect& inArea, Vector2 inPoint, float inCorner)
{
	const float corner = std::min({inCorner, 0.4f * inArea.Width, 0.4f * inArea.Height}); // of a very flat window
	const Vector2 way{std::clamp(inPoint.X, inArea.X + corner, inArea.Right() - corner) - inPoint.X,
	                  std::clamp(inPoint.Y, inArea.Y + corner, inArea.Top() - corner) - inPoint.Y};
	return IsAtBorder(inArea, inPoint) ? way * (1.0f / way.Length()) : Vector2{0.0f, 1.0f};
}

// On its way to another place a mark may have to get past those that came before it.
Vector2 GoRound(const std::vector<Place>& inPlaces, const Place& inOwn, Vector2 inPoint)
{
	const float room = IndicatorHUDBase::ScreenSize().X * PASSING;
	const float length = IndicatorHUDBase::ScreenSize().X * BOW;
	const Vector2 inwards = Inwards(MarkerLayout::FreeArea(), inPoint, length);
	Vector2 point = inPoint;
	for (const Place& other : inPlaces)
	{
		const bool isInTheWay = other.Is == Kind::InSight || (other.Is == Kind::Guide && &other < &inOwn);
		const Vector2 way = point - other.Point;
		const float in = Dot(way, inwards);
		const float along = (way.SquaredLength() - in * in) / (length * length);
		// A higher bow over what stands a little farther in.
		const float left = (room - std::min(in, 0.0f)) * (1.0f - along) - std::max(in, 0.0f);
		if (isInTheWay && in > -room && left > 0.0f)
		{
			point = point + inwards * left;
		}
	}
	return point;
}

// Where the mark stands now. The slide says where a shift leads, and the blocker whether another place there is taken
// from it; who came later is none.
template <class Slide, class IsBlocker>
Vector2 Settle(const IndicatorHUDBase& inMark, Kind inKind, const Slide& inSlide, const IsBlocker& inIsBlocker,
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
	// Names stand in the world, behind all notices. What is in sight makes way before it looks for room among the
	// marks.
	std::vector<Rect> taken;
	if (inKind != Kind::Name)
	{
		taken = MarkerExclusionArea::TakenFrom(Reach(inKind));
		AddEnemies(places, Reach(inKind), taken);
	}
	const Vector2 alone = inSlide(0.0f);
	const Vector2 aside = inKind == Kind::InSight ? MakeWay(taken, alone, MarkerLayout::FreeArea()) - alone : Vector2{};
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
	const float wanted = FindShift(own->Shift, inKind == Kind::Name ? size.Y * HIGHEST_LIFT : size.X + size.Y, isFree);
	const float step = size.Y * SHARE_PER_SECOND * engine::Time::Delta();
	const float shift = isNew ? wanted : std::clamp(wanted, own->Shift - step, own->Shift + step);
	own->Aside = isNew ? aside : Towards(own->Aside, aside, step);
	own->Is = inKind;
	own->Frame = engine::Time::FrameCount();
	own->Point = inSlide(shift) + own->Aside;
	if (inKind == Kind::Guide)
	{
		own->Point = GoRound(places, *own, own->Point);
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
	return MakeWay(MarkerExclusionArea::TakenFrom(reach, &inPart), place.Center(), area) - place.Center();
}

Vector2 MarkerLayout::PlaceOffScreenMarker(const IndicatorHUDBase& inMark, Vector2 inPoint)
{
	const Rect area = FreeArea();
	const Vector2 point{std::clamp(inPoint.X, area.X, area.Right()), std::clamp(inPoint.Y, area.Y, area.Top())};
	return Settle(
	    inMark, Kind::Guide, [&](float inShift) { return Slide(area, point, inShift); },
	    [](const Place& inOther, bool inIsEarlier, Vector2 inPlace) {
		    return (inOther.Is == Kind::InSight || (inOther.Is == Kind::Guide && inIsEarlier)) &&
		           Touches(inPlace, Kind::Guide, inOther);
	    });
}

Vector2 MarkerLayout::PlaceVisibleMarker(const IndicatorHUDBase& inMark, Vector2 inPoint)
{
	return Settle(
	    inMark, Kind::InSight,
	    [&](float inShift) {
		    return inPoint + Vector2{inShift, 0.0f};
	    },
	    [](const Place& inOther, bool inIsEarlier, Vector2 inPlace) {
		    return inOther.Is == Kind::InSight && inIsEarlier && Touches(inPlace, Kind::InSight, inOther);
	    });
}

Vector2 MarkerLayout::PlaceNameplate(const IndicatorHUDBase& inName, Vector2 inPoint, float inPixelsPerMetre,
                                     bool inIsEnemy)
{
	return Settle(
	    inName, Kind::Name,
	    [&](float inShift) {
		    return inPoint + Vector2{0.0f, std::abs(inShift)};
	    },
	    [&](const Place& inOther, bool inIsEarlier, Vector2 inPlace) {
		    if (inOther.Is != Kind::Name)
		    {
			    return !inIsEnemy && Touches(inPlace, Kind::Name, inOther);
		    }
		    // An enemy's stays over his head, and a mate's makes way for it.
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
