#pragma once

#include "engine/maths/Vector.h"

namespace engine
{

class Selectable;

// Finds the neighbour of a UI element in a direction of the arrow keys or the gamepad. Before all of this, the opposite
// direction undoes the last step (`FindWayBack` in FocusNavigation.cpp).
//
// 1. the element that the screen's file names for that direction, if it can be pressed;
// 2. up and down: the nearest element of the next row;
// 3. left and right: the next element of the same row, otherwise the nearest on that side, but no way out of the page.
//
// Elements at about the same height are a row. With `NavigationMode::Explicit` only the named element counts, even if
// it can't be pressed.
namespace FocusNeighbours
{

bool CanBeSelected(const Selectable& inElement);
bool CanBeReached(const Selectable& inElement);
// Whether the element is scrolled out of view in the list of `inFrom`.
bool CanBeScrolledTo(const Selectable& inElement, const Selectable& inFrom);

Selectable* Find(const Selectable& inFrom, Vector2 inDirection);

} // namespace FocusNeighbours

} // namespace engine
