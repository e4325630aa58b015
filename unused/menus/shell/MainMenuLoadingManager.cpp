#include "unused/menus/shell/MainMenuLoadingManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/menus/shell/MenuLoadingManager.h"
#include "game/menus/startup/LevelLoaderData.h"
#include "game/server/host/NextGameHandler.h"
#include "game/server/lobby/LobbyManager.h"
#include "unused/menus/loadouts/panel/LoadoutItemSelection.h"
#include "unused/menus/widgets/ButtonUtils.h"

using engine::Scenes;

namespace
{

const engine::Registration<MainMenuLoadingManager> MAIN_MENU_LOADING_MANAGER("MainMenuLoadingManager");

constexpr double SECONDS_BETWEEN_TABS = 0.8;
constexpr double SECONDS_OF_CLOSING = 0.5;

} // namespace

void MainMenuLoadingManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LevelsToLoad", &MainMenuLoadingManager::m_LevelsToLoad);
	outType.Field("m_BarButtons", &MainMenuLoadingManager::m_BarButtons);
	outType.Field("m_BarButtonSelectedGOs", &MainMenuLoadingManager::m_BarButtonSelectedGOs);
	outType.Field("m_ButtonNormalColor", &MainMenuLoadingManager::m_ButtonNormalColor);
	outType.Field("m_ButtonHighlightedColor", &MainMenuLoadingManager::m_ButtonHighlightedColor);
	outType.Operation("LoadScene", &MainMenuLoadingManager::LoadScene);
	outType.Operation("StartHarborBank", &MainMenuLoadingManager::StartHarborBank);
	outType.Operation("StartMeridianBank", &MainMenuLoadingManager::StartMeridianBank);
	outType.Operation("StartStripMall", &MainMenuLoadingManager::StartStripMall);
	outType.Operation("StartGemVault", &MainMenuLoadingManager::StartGemVault);
}

void MainMenuLoadingManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	MenuLoadingManager::LoadScenes(m_LevelsToLoad);
}

void MainMenuLoadingManager::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	MenuLoadingManager::UnloadScenes(m_LevelsToLoad);
	MenuLoadingManager::UnloadScene(m_LoadedScene);
}

void MainMenuLoadingManager::HandleEnabled()
{
	StartTask(RegisterEventsLater());
	OnBarButtonCliced(0);
}

void MainMenuLoadingManager::HandleDisabled()
{
	for (const engine::Ref<engine::Button>& button : m_BarButtons)
	{
		if (button)
		{
			button->OnClicked.Clear();
		}
	}
}

void MainMenuLoadingManager::LoadScene(const std::string& inScene)
{
	MenuLoadingManager::UnloadScene(m_LoadedScene);
	m_LoadedScene = inScene;
	Scenes::Load(inScene, engine::SceneLoad::Additive);
}

engine::Task MainMenuLoadingManager::RegisterEventsLater()
{
	co_await engine::NextFrame();
	RegisterEvents();
}

void MainMenuLoadingManager::RegisterEvents()
{
	for (std::size_t i = 0; i < m_BarButtons.size(); ++i)
	{
		m_BarButtons[i]->OnClicked.Add([this, index = static_cast<int>(i)] { OnBarButtonCliced(index); });
	}
}

void MainMenuLoadingManager::OnBarButtonCliced(int inIndex)
{
	Ui::ButtonUtils::ColorizeButtons(m_BarButtons, inIndex, m_ButtonNormalColor, m_ButtonHighlightedColor);
	for (std::size_t i = 0; i < m_BarButtons.size(); ++i)
	{
		const bool isSelected = static_cast<int>(i) == inIndex;
		m_BarButtons[i]->SetInteractable(isSelected);
		m_BarButtonSelectedGOs.at(i)->SetActive(isSelected);
	}
	StartTask(FreeBarButtons());
	if (inIndex != InventoryButtonIndex)
	{
		StartTask(CloseItemSelection());
	}
}

engine::Task MainMenuLoadingManager::FreeBarButtons()
{
	co_await engine::Seconds(SECONDS_BETWEEN_TABS);
	for (const engine::Ref<engine::Button>& button : m_BarButtons)
	{
		button->SetInteractable(true);
	}
}

engine::Task MainMenuLoadingManager::CloseItemSelection()
{
	if (LoadoutItemSelection* selection = LoadoutItemSelection::Instance())
	{
		selection->CloseConfig();
		co_await engine::Seconds(SECONDS_OF_CLOSING);
		Scenes::Unload(LevelLoaderData::NameOf(LevelLoaderData::Levels::LoadoutItemSelection));
	}
}

void MainMenuLoadingManager::StartHeist(int inMapIndex, const std::string& inMode)
{
	NextGameHandler::LastMapIndex = inMapIndex;
	LobbyManager::OverrideGameMode = inMode;
	engine::UiManager::Show("Lobby");
	if (auto* lobby = engine::FindComponent<LobbyManager>())
	{
		lobby->HandleConnectToServer();
	}
}
