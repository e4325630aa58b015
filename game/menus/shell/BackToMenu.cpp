/*
 * Brings the menu elements up first and unloads the safe scenes half a second later, so no empty
 * screen lies between.
 */
#include "game/menus/shell/BackToMenu.h"

#include "engine/core/Scene.h"
#include "engine/ui/UiManager.h"

using engine::Scenes;

engine::Task BackToMenu::GoBackToMainMenu()
{
	for (const char* element : {"MainMenu", "MainMenuBar", "MainMenuWealth"})
	{
		engine::UiManager::Show(element);
	}
	co_await engine::Seconds(0.5);
	if (!m_SafeLevel.empty())
	{
		Scenes::Unload(m_SafeLevel);
	}
	Scenes::Unload("SafeCards");
	Scenes::Unload("Safes");
}
