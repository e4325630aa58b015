#pragma once

#include "engine/core/Scene.h"
#include "game/core/scene/ComponentSingleton.h"

#include <string>
#include <vector>

// Loads additional scenes together with a menu, and unloads them with it.
class MenuLoadingManager final : public Singletons::ComponentSingleton<MenuLoadingManager>
{
public:
	static void LoadLevelIfNotLoaded(const std::string& inScene, bool inIsAdditive);
	// Does nothing if the name is empty.
	static void UnloadScene(const std::string& inScene);
	static void LoadScenes(const std::vector<std::string>& inScenes);
	static void UnloadScenes(const std::vector<std::string>& inScenes);

	void HandleCreated() override;
	void HandleDestroyed() override;
	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	static engine::Task SetActiveSceneDelayed(std::string inScene);

private:
	std::vector<std::string> m_LevelsToLoad;
};
