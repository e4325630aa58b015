#pragma once

#include "engine/core/SceneObject.h"

#include <vector>

// Skips empty references and destroyed objects.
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
