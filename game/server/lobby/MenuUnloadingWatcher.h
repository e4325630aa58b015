#pragma once

#include "engine/core/Component.h"

#include <vector>

// The menus' objects that survive scene loads, to be destroyed when a match begins.
class MenuUnloadingWatcher
{
public:
	static std::vector<engine::Ref<engine::SceneObject>>& ObjectsToDestroy();
	static void DeleteAll();
};

// Makes its object survive scene loads, so that the lobby screen stays when the lobby is loaded.
class MainMenuDontDestroyOnLoad final : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	bool m_RegisterToMenuWatcher = true; // destroy it when the match begins
};
