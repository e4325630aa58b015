#include "game/menus/shell/MenuLoadingManager.h"

#include "engine/core/Fields.h"

using engine::Scenes;

namespace
{
const engine::Registration<MenuLoadingManager> MENU_LOADING_MANAGER("MenuLoadingManager");
} // namespace

void MenuLoadingManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LevelsToLoad", &MenuLoadingManager::m_LevelsToLoad);
}

void MenuLoadingManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	LoadScenes(m_LevelsToLoad);
}

void MenuLoadingManager::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	UnloadScenes(m_LevelsToLoad);
}

void MenuLoadingManager::LoadLevelIfNotLoaded(const std::string& inScene, bool inIsAdditive)
{
	if (!Scenes::IsLoaded(inScene))
	{
		Scenes::Load(inScene, inIsAdditive ? engine::SceneLoad::Additive : engine::SceneLoad::Single);
	}
}

void MenuLoadingManager::UnloadScene(const std::string& inScene)
{
	if (!inScene.empty())
	{
		Scenes::Unload(inScene);
	}
}

void MenuLoadingManager::LoadScenes(const std::vector<std::string>& inScenes)
{
	for (const std::string& scene : inScenes)
	{
		LoadLevelIfNotLoaded(scene, true);
	}
}

void MenuLoadingManager::UnloadScenes(const std::vector<std::string>& inScenes)
{
	for (const std::string& scene : inScenes)
	{
		UnloadScene(scene);
	}
}

engine::Task MenuLoadingManager::SetActiveSceneDelayed(std::string inScene)
{
	co_await engine::NextFrame();
	Scenes::SetActive(inScene);
}
