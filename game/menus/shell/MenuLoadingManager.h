#pragma once

#include "engine/core/Scene.h"

// Brings the scenes of menus and lobby together.
class MenuLoadingManager
{
public:
	static void LoadLevelIfNotLoaded(const std::string& inScene, bool inIsAdditive)
	{
		if (!engine::Scenes::IsLoaded(inScene))
		{
			engine::Scenes::Load(inScene, inIsAdditive ? engine::SceneLoad::Additive : engine::SceneLoad::Single);
		}
	}
};
