#include "game/server/lobby/LobbyGlobalEventListener.h"

#include "engine/core/ComponentType.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/server/lobby/MenuUnloadingWatcher.h"

namespace
{

const engine::Registration<LobbyGlobalEventListener>
    LOBBY_GLOBAL_EVENT_LISTENER_REGISTRATION("LobbyGlobalEventListener");

} // namespace

void LobbyGlobalEventListener::SceneLoadLocalBegin(const std::string& inScene)
{
	if (inScene == NetScenes::Lobby3)
	{
		StartTask(WaitAndActivate());
	}
	else
	{
		MenuUnloadingWatcher::DeleteAll();
	}
}

void LobbyGlobalEventListener::SceneLoadLocalDone(const std::string& inScene)
{
	if (inScene == NetScenes::Lobby3)
	{
		StartTask(WaitAndActivate());
	}
}

engine::Task LobbyGlobalEventListener::WaitAndActivate()
{
	while (LobbyManager::Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
	LobbyManager::Instance()->ActivateEventSystem();
}
