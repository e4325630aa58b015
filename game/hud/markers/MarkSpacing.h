#pragma once

#include "engine/maths/Shapes.h"

class IndicatorHUDBase;

// Keeps the marks on the screen from covering each other and the rest of the display. Whoever was there first stays,
// and who comes later makes room. Points and sizes are pixels.
class MarkSpacing
{
public:
	// Where marks cover neither the player's status nor the buttons.
	static engine::Rect FreeArea();
	// One that stands where its target is: the others go round it.
	static void Stay(const IndicatorHUDBase& inMark, engine::Vector2 inPoint);
	// As near to the point as there is room, along the area's border when the point lies there, otherwise sideways.
	static engine::Vector2 MakeRoom(const IndicatorHUDBase& inMark, engine::Vector2 inPoint);
};
