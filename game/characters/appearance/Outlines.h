#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"

#include <vector>

namespace engine
{
class SceneObject;
}

class OutlineMesh;

// Outlines of a character and its equipment. Most of this namespace is in `game/net/entities`.
namespace NetStateUtils
{

// Adds the object's outlines to the list, without duplicates.
void SetUpOutlineMeshes(const engine::SceneObject& inObject, std::vector<engine::Ref<OutlineMesh>>& outMeshes);
// Hides the visible outlines and adds them to outRemembered, for `ActivateOutline`.
void DisableOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered,
                    const std::vector<engine::Ref<OutlineMesh>>& inAll);
void ActivateOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered);
// Hides the outlines for inSeconds, including those of equipment added meanwhile. Only the latest call with the same
// ioRun has an effect.
engine::Task HideOutlines(engine::Ref<engine::SceneObject> inBody, std::vector<engine::Ref<OutlineMesh>>& outRemembered,
                          float inSeconds, int& ioRun);

} // namespace NetStateUtils
