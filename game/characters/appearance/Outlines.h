#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"

#include <vector>

namespace engine
{
class SceneObject;
}

class OutlineMesh;

// The outlines of a body and all that it wears.
namespace NetStateUtils
{

// Adds the object's outlines to the list, each once.
void SetUpOutlineMeshes(const engine::SceneObject& inObject, std::vector<engine::Ref<OutlineMesh>>& outMeshes);
// Hides what is shown and remembers it, until it is shown again.
void DisableOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered,
                    const std::vector<engine::Ref<OutlineMesh>>& inAll);
void ActivateOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered);
// For so long, also those of what the body puts on meanwhile. Each call has a run of its own; the latest counts.
engine::Task HideOutlines(engine::Ref<engine::SceneObject> inBody, std::vector<engine::Ref<OutlineMesh>>& outRemembered,
                          float inSeconds, int& ioRun);

} // namespace NetStateUtils
