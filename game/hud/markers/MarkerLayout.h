#pragma once

#include "engine/maths/Shapes.h"

namespace engine
{
class SceneObject;
}

class IndicatorHUDBase;

// Keeps the marks on the screen from covering each other and the rest of the display. Whoever was there first stays,
// and who comes later makes room. Points and sizes are pixels.
class MarkerLayout
{
public:
	// Of the screen's height: above it are the player's status, the time and the news.
	static constexpr float HIGHEST = 0.7f;

	// Where marks cover neither the player's status nor the buttons.
	static engine::Rect FreeArea();
	// How far a part of the display has to move so that it covers no other one. Its middle gets no higher than that.
	static engine::Vector2 FindFreeOffset(engine::SceneObject& inPart, float inHighest = HIGHEST);
	// As near to the point as there is room, along the area's border when the point lies there, otherwise sideways.
	static engine::Vector2 PlaceOffScreenMarker(const IndicatorHUDBase& inMark, engine::Vector2 inPoint);
	// Where its target is in sight, or right beside another such mark. All others go round it.
	static engine::Vector2 PlaceVisibleMarker(const IndicatorHUDBase& inMark, engine::Vector2 inPoint);
	// A name over a head, over the names and heads of those who are nearer, and over what is marked there. All marks go
	// round an enemy's body.
	static engine::Vector2 PlaceNameplate(const IndicatorHUDBase& inName, engine::Vector2 inPoint,
	                                      float inPixelsPerMetre, bool inIsEnemy);
};
