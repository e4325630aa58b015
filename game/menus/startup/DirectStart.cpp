#include "game/menus/startup/DirectStart.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "engine/ui/UiManager.h"
#include "game/menus/lobby/LobbyGUIUpdater.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/net/schema/NetScenes.h"
#include "game/server/lobby/LobbyManager.h"
#include "game/server/lobby/MenuUnloadingWatcher.h"

namespace
{

const engine::Registration<DirectStart> START("DirectStart");
const engine::Registration<ReturnToMenu> RETURN("ReturnToMenu");

} // namespace

void DirectStart::HandleCreated()
{
	MainMenuManager::ClearAlreadyLoading();
	MenuUnloadingWatcher::DeleteAll();
}

void DirectStart::HandleStarted()
{
	if (PlayFabLobby::HasDirectServer())
	{
		StartTask(Play());
	}
}

engine::Task DirectStart::Play()
{
	engine::Scenes::Load(NetScenes::LobbyGUI, engine::SceneLoad::Additive);
	// The manager hides the lobby's screens when it starts.
	co_await engine::Seconds(0.2);
	engine::UiManager::Show("Lobby");
	LobbyGUIUpdater::ShowWaitForConnectionGUI();
	LobbyManager::Instance()->HandleConnectToServer();
}

void ReturnToMenu::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Loading", &ReturnToMenu::m_Loading);
}

void ReturnToMenu::HandleStarted()
{
	if (PlayFabLobby::HasDirectServer())
	{
		engine::Application::Quit();
	}
	else
	{
		m_Loading->SetActive(true);
	}
}
