#include "game/menus/shell/MainMenuManager.h"

#include "engine/core/Scene.h"
#include "game/net/schema/NetScenes.h"

void MainMenuManager::RestarApp()
{
	if (!s_AlreadyLoading)
	{
		s_AlreadyLoading = true;
		engine::Scenes::Load(NetScenes::Initializer);
	}
}
