#include "game/server/lobby/MenuUnloadingWatcher.h"

#include "engine/core/Fields.h"

namespace
{

const engine::Registration<MainMenuDontDestroyOnLoad>
    MAIN_MENU_DONT_DESTROY_ON_LOAD_REGISTRATION("MainMenuDontDestroyOnLoad");

} // namespace

std::vector<engine::Ref<engine::SceneObject>>& MenuUnloadingWatcher::ObjectsToDestroy()
{
	static std::vector<engine::Ref<engine::SceneObject>> objects;
	return objects;
}

void MenuUnloadingWatcher::DeleteAll()
{
	for (const engine::Ref<engine::SceneObject>& object : std::exchange(ObjectsToDestroy(), {}))
	{
		if (object)
		{
			object->Destroy();
		}
	}
}

void MainMenuDontDestroyOnLoad::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RegisterToMenuWatcher", &MainMenuDontDestroyOnLoad::m_RegisterToMenuWatcher);
}

void MainMenuDontDestroyOnLoad::HandleCreated()
{
	Holder().SurviveSceneLoads();
	if (m_RegisterToMenuWatcher)
	{
		MenuUnloadingWatcher::ObjectsToDestroy().emplace_back(Holder());
	}
}
