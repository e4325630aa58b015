#pragma once

#include "engine/maths/Shapes.h"

namespace engine
{
class SceneObject;
}

class IndicatorHUDBase;

// Label placement: keeps HUD markers from overlapping each other and other HUD elements. Older markers have priority,
// and hysteresis keeps them from jumping back and forth. All values are pixels.
class MarkerLayout
{
public:
	// Fraction of the screen height. Above it are the player's status, the clock and the notices.
	static constexpr float HIGHEST = 0.7f;

	// Returns the area in which markers cover neither the player's status nor the buttons.
	static engine::Rect FreeArea();
	// Returns how far a HUD element has to move to cover no other one. Its centre stays below inHighest, a fraction of
	// the screen height.
	static engine::Vector2 FindFreeOffset(engine::SceneObject& inPart, float inHighest = HIGHEST);
	// Returns the nearest free position of an off-screen marker: along the area's border if the point lies there,
	// otherwise sideways.
	static engine::Vector2 PlaceOffScreenMarker(const IndicatorHUDBase& inMark, engine::Vector2 inPoint);
	// Returns the position of a marker whose target is in view: at the target, or right beside another such marker.
	// Off-screen markers make way for it.
	static engine::Vector2 PlaceVisibleMarker(const IndicatorHUDBase& inMark, engine::Vector2 inPoint);
	// Returns the position of a nameplate: above the head, and above the names and heads of characters that are nearer.
	// Names that don't fit below inHighest are below the others. Teammates' names also make way for markers and for
	// enemies' names. No marker covers an enemy's body.
	static engine::Vector2 PlaceNameplate(const IndicatorHUDBase& inName, engine::Vector2 inPoint, float inHighest,
	                                      float inPixelsPerMetre, bool inIsEnemy);
};
