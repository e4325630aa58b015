/*
 * Declares the component that switches the profile screen between its five pages. Pages are chosen
 * by number: ShowSettings casts its int to a Category and passes it straight to ShowStatsInternal.
 */
#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class UiRect;
}

class LocalizedText;
class Menu3DObjectsManager;
class UiToggleGroup;

// Profile screen with five tabs. The first one also shows two of the player's characters in 3D.
class PlayerProfileManager final : public engine::Component
{
public:
	// The cast in ShowSettings has no range check, so callers must pass 0 to 4. The values are
	// written out because plain ints stand for them outside this class, and renumbering would
	// change which page such a call opens.
	enum class Category : int
	{
		Overview = 0,
		Stats = 1,
		Portraits = 2,
		Poses = 3,
		Achievements = 4
	};

	void TabSelected(int inTabId);
	// Shows a page without selecting its tab.
	void ShowSettings(int inCategory) { ShowStatsInternal(static_cast<Category>(inCategory)); }
	void QuitStats();

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowStatsInternal(Category inCategory);
	void ResizeBackground(Category inCategory);
	static std::string GetCategoryName(Category inCategory);

	engine::Ref<UiToggleGroup> m_ToggleGroup;
	engine::Ref<LocalizedText> m_CategoryText;
	engine::Ref<engine::SceneObject> m_Overview;
	engine::Ref<engine::SceneObject> m_Stats;
	engine::Ref<engine::SceneObject> m_Portraits;
	engine::Ref<engine::SceneObject> m_Poses;
	engine::Ref<engine::SceneObject> m_Achievements;
	engine::Ref<engine::SceneObject> m_Player;
	engine::Ref<Menu3DObjectsManager> m_Menu3DObjectsManager;
	engine::Ref<engine::UiRect> m_Background;
	int m_SelectedTab = 0;
	bool m_IsFirstLoad = true;
};
