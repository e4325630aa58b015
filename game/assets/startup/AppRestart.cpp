#include "game/assets/startup/AppRestart.h"

#include "engine/core/Scene.h"
#include "game/net/schema/NetScenes.h"

void AppRestart::RestarApp()
{
	if (!_alreadyLoading)
	{
		_alreadyLoading = true;
		engine::Scenes::Load(NetScenes::Initializer);
	}
}
