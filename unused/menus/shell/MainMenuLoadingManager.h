#pragma once

#include "engine/maths/Shapes.h"
#include "game/core/scene/ComponentSingleton.h"

#include <string>
#include <vector>

namespace engine
{
class Button;
}

// Loads scenes for a menu with tabs: each tab can load a scene, which replaces the previous tab's.
class MainMenuLoadingManager final : public Singletons::ComponentSingleton<MainMenuLoadingManager>
{
public:
	static constexpr int InventoryButtonIndex = 1;

	void LoadScene(const std::string& inScene);
	void OnBarButtonCliced(int inIndex);
	void RegisterEvents();

	// Start a match on that map directly.
	void StartHarborBank() { StartHeist(0, {}); }
	void StartMeridianBank() { StartHeist(1, "MRB"); }
	void StartStripMall() { StartHeist(2, "SML"); }
	void StartGemVault() { StartHeist(3, "GMV"); }

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task RegisterEventsLater();
	engine::Task FreeBarButtons();
	engine::Task CloseItemSelection();
	static void StartHeist(int inMapIndex, const std::string& inMode);

	std::vector<std::string> m_LevelsToLoad;
	std::vector<engine::Ref<engine::Button>> m_BarButtons;
	std::vector<engine::Ref<engine::SceneObject>> m_BarButtonSelectedGOs; // selection marker of each button
	engine::Color m_ButtonNormalColor;
	engine::Color m_ButtonHighlightedColor;
	std::string m_LoadedScene;
};
