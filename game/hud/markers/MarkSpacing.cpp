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

// Two marks with their texts and arrows need so much of its width or height.
constexpr float WIDTH_SHARE = 0.1f;
constexpr float HEIGHT_SHARE = 0.18f;

constexpr float PIXELS_PER_STEP = 4.0f;
constexpr float KEPT_DIRECTION = 0.5f;     // how much farther the way may be that a mark has taken before
constexpr float SHARE_PER_SECOND = 1.5f;   // of the screen's height, while a mark slides to another place
constexpr std::int64_t FRAMES_TO_KEEP = 2; // marks are placed one after another, some before who moves away

struct Place
{
	const IndicatorHUDBase* Mark; // only compared
	std::int64_t Frame;
	Vector2 Point;
	bool IsFixed;
	float Shift; // from where it would be alone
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

std::vector<Place>::iterator Find(std::vector<Place>& inPlaces, const IndicatorHUDBase& inMark)
{
	return std::find_if(inPlaces.begin(), inPlaces.end(),
	                    [&inMark](const Place& inPlace) { return inPlace.Mark == &inMark; });
}

bool Touches(Vector2 inPoint, Vector2 inOther)
{
	const Vector2 size = IndicatorHUDBase::ScreenSize();
	const Vector2 way = inPoint - inOther;
	return std::abs(way.X) < size.X * WIDTH_SHARE && std::abs(way.Y) < size.Y * HEIGHT_SHARE;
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

void MarkSpacing::Stay(const IndicatorHUDBase& inMark, Vector2 inPoint)
{
	std::vector<Place>& places = Places();
	const auto found = Find(places, inMark);
	const Place place{&inMark, engine::Time::FrameCount(), inPoint, true, 0.0f};
	found != places.end() ? void(*found = place) : places.push_back(place);
}

Vector2 MarkSpacing::MakeRoom(const IndicatorHUDBase& inMark, Vector2 inPoint)
{
	const Rect area = FreeArea();
	const Vector2 point{std::clamp(inPoint.X, area.X, area.Right()), std::clamp(inPoint.Y, area.Y, area.Top())};
	std::vector<Place>& places = Places();
	auto own = Find(places, inMark);
	const bool isNew = own == places.end();
	if (isNew)
	{
		own = places.insert(own, {&inMark, 0, point, false, 0.0f});
	}
	const auto isFree = [&](float inShift) {
		const Vector2 place = Slide(area, point, inShift);
		return std::none_of(places.begin(), places.end(), [&](const Place& inOther) {
			return (inOther.IsFixed || &inOther < &*own) && inOther.Mark != &inMark && Touches(place, inOther.Point);
		});
	};
	const float wanted = FindShift(own->Shift, BorderLength(area) * 0.5f, isFree);
	const float step = IndicatorHUDBase::ScreenSize().Y * SHARE_PER_SECOND * engine::Time::Delta();
	const float shift = isNew ? wanted : std::clamp(wanted, own->Shift - step, own->Shift + step);
	*own = {&inMark, engine::Time::FrameCount(), Slide(area, point, shift), false, shift};
	return own->Point;
}
