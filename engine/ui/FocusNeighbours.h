#pragma once

#include "engine/maths/Vector.h"

namespace engine
{

class Selectable;

// Which element a direction of the arrow keys or the gamepad leads to. Before all of this the opposite direction leads
// back to where one came from (`FindWayBack` in FocusNavigation.cpp), so that a step is undone by the next one.
//
// 1. the one that the screen's file names for that direction, if it can be pressed;
// 2. up and down: in the next row the one that is nearest;
// 3. left and right: the next one in the same row; without one the nearest on that side, but none that leaves the page.
//
// Rows are as they look: what stands at about the same height.
namespace FocusNeighbours
{

bool CanBeSelected(const Selectable& inElement);
bool CanBeReached(const Selectable& inElement);
// In a list one goes on to what is scrolled away.
bool CanBeScrolledTo(const Selectable& inElement, const Selectable& inFrom);

Selectable* Find(const Selectable& inFrom, Vector2 inDirection);

} // namespace FocusNeighbours

} // namespace engine
