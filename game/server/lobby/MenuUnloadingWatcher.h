#pragma once

#include "engine/core/Component.h"

#include <vector>

// Remembers what of the menus survives the loading of scenes, for the moment when a match begins.
class MenuUnloadingWatcher
{
public:
	static std::vector<engine::Ref<engine::SceneObject>>& ObjectsToDestroy();
	static void DeleteAll();
};

// Keeps its object while scenes are loaded: the lobby screen stays when the lobby arrives.
class MainMenuDontDestroyOnLoad final : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	bool m_RegisterToMenuWatcher = true; // gone when the match begins
};
