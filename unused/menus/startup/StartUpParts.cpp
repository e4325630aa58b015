#include "unused/menus/startup/StartUpParts.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/menus/startup/LevelLoader.h"

namespace
{

const engine::Registration<SceneLoaderManager> SCENE_LOADER_MANAGER("SceneLoaderManager");
const engine::Registration<NewPlayerHandler> NEW_PLAYER_HANDLER("NewPlayerHandler");
const engine::Registration<AutomaticGameStarter> AUTOMATIC_STARTER("AutomaticGameStarter");

} // namespace

void SceneLoaderManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LevelsToLoad", &SceneLoaderManager::m_LevelsToLoad);
}

void SceneLoaderManager::HandleCreated()
{
	if (!NetworkingUtilities::IsServer())
	{
		for (const LevelLoaderData::Levels level : m_LevelsToLoad)
		{
			LevelLoader::LoadLevel(level, true);
		}
	}
}

void NewPlayerHandler::HandleStarted()
{
	if (s_IsNewPlayer)
	{
		engine::Scenes::Load("PopUp_Name", engine::SceneLoad::Additive);
	}
}

void AutomaticGameStarter::HandleStarted()
{
	StartTask([]() -> engine::Task { co_await engine::NextFrame(); }());
}
