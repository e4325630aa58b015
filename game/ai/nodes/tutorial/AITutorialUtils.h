#pragma once

#include "engine/maths/Vector.h"

// Queries about the tutorial, for behaviour nodes.
namespace AITutorialUtils
{

// Whether a stage of the tutorial is active. Then bots go easy on the player.
bool IsTutorialActive();
engine::Vector3 GetActiveTutorialPivot();
// Returns -1 if there is none.
float GetActiveTutorialPivotRange();
int GetTutorialState();
// Returns where the line from inOrigin to inTarget crosses the circle around inPivot, or zero if it misses the circle.
engine::Vector3 GetTargetProjectedOnRange(const engine::Vector3& inOrigin, const engine::Vector3& inPivot,
                                          const engine::Vector3& inTarget, float inRange);

} // namespace AITutorialUtils
