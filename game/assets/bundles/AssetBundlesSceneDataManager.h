#pragma once

#include "game/core/scene/ComponentSingleton.h"

// Brings a level the heavy data that its scene leaves out. A scene may be without one.
class AssetBundlesSceneDataManager : public Singletons::ComponentSingleton<AssetBundlesSceneDataManager>
{
public:
	bool m_IsLoaded = false;
};
