#pragma once

#include "engine/maths/Vector.h"

namespace engine
{

class Selectable;

// Which element a direction of the arrow keys or the gamepad leads to.
namespace KeyNeighbours
{

bool CanBeSelected(const Selectable& inElement);
bool CanBeReached(const Selectable& inElement);
// In a list one goes on to what is scrolled away.
bool CanBeScrolledTo(const Selectable& inElement, const Selectable& inFrom);

Selectable* Find(const Selectable& inFrom, Vector2 inDirection);

} // namespace KeyNeighbours

} // namespace engine
