#pragma once

#include "engine/core/SceneObject.h"

#include <vector>

// Levels list what belongs together; entries may be empty, or gone.
inline void SetAllActive(const std::vector<engine::Ref<engine::SceneObject>>& inObjects, bool inAreActive)
{
	for (const engine::Ref<engine::SceneObject>& object : inObjects)
	{
		if (object)
		{
			object->SetActive(inAreActive);
		}
	}
}
