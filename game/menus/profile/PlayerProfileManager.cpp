#include "game/menus/profile/PlayerProfileManager.h"

#include "engine/core/Fields.h"
#include "engine/ui/UiRect.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/widgets/LocalizedText.h"
#include "game/menus/widgets/UiToggle.h"

#include <iterator>

namespace
{

const engine::Registration<PlayerProfileManager> PLAYER_PROFILE_MANAGER("PlayerProfileManager");

constexpr const char* TITLE_KEYS[] = {"PLAYER_PROFILE_STATS_OVERVIEW", "PLAYER_PROFILE_DETAILED_STATISTICS",
                                      "PLAYER_PROFILE_PORTRAITS", "PLAYER_PROFILE_POSES",
                                      "PLAYER_PROFILE_ACHIEVEMENTS"};

} // namespace

void PlayerProfileManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ToggleGroup", &PlayerProfileManager::m_ToggleGroup);
	outType.Field("m_CategoryText", &PlayerProfileManager::m_CategoryText);
	outType.Field("m_Overview", &PlayerProfileManager::m_Overview);
	outType.Field("m_Stats", &PlayerProfileManager::m_Stats);
	outType.Field("m_Portraits", &PlayerProfileManager::m_Portraits);
	outType.Field("m_Poses", &PlayerProfileManager::m_Poses);
	outType.Field("m_Achievements", &PlayerProfileManager::m_Achievements);
	outType.Field("m_Player", &PlayerProfileManager::m_Player);
	outType.Field("m_Menu3DObjectsManager", &PlayerProfileManager::m_Menu3DObjectsManager);
	outType.Field("m_Background", &PlayerProfileManager::m_Background);
	outType.Operation("QuitStats", &PlayerProfileManager::QuitStats);
}

// Ignores the first call, because the menu enables all its screens once while it loads.
void PlayerProfileManager::HandleEnabled()
{
	if (m_IsFirstLoad)
	{
		m_IsFirstLoad = false;
		return;
	}
	m_ToggleGroup->FollowTabs(*this, &PlayerProfileManager::TabSelected);
	TabSelected(0);
}

void PlayerProfileManager::HandleDisabled()
{
	if (m_ToggleGroup)
	{
		for (UiToggle* tab : m_ToggleGroup->Tabs())
		{
			tab->SetIsOn(false);
		}
	}
	if (m_Menu3DObjectsManager)
	{
		m_Menu3DObjectsManager->PlayerProfileExit();
	}
}

void PlayerProfileManager::QuitStats()
{
	MainMenuManager::PlayButtonSound();
	if (MainMenuManager* menu = MainMenuManager::Instance())
	{
		menu->StarScreen("MainMenu");
	}
}

// --- The pages ---

void PlayerProfileManager::TabSelected(int inTabId)
{
	m_SelectedTab = inTabId;
	m_ToggleGroup->Tabs().at(static_cast<std::size_t>(m_SelectedTab))->SetIsOn(true);
	if (!GetCategoryName(static_cast<Category>(inTabId)).empty())
	{
		ShowStatsInternal(static_cast<Category>(inTabId));
	}
}

void PlayerProfileManager::ShowStatsInternal(Category inCategory)
{
	m_CategoryText->SetKey(GetCategoryName(inCategory));
	ResizeBackground(inCategory);
	m_Overview->SetActive(inCategory == Category::Overview);
	m_Stats->SetActive(inCategory == Category::Stats);
	m_Portraits->SetActive(inCategory == Category::Portraits);
	m_Poses->SetActive(inCategory == Category::Poses);
	m_Achievements->SetActive(inCategory == Category::Achievements);
	m_Player->SetActive(inCategory == Category::Overview || inCategory == Category::Stats);
}

// Only the overview has space for the characters.
void PlayerProfileManager::ResizeBackground(Category inCategory)
{
	const bool isOverview = inCategory == Category::Overview;
	m_Background->SetAnchors({0.0f, 0.0f}, {isOverview ? 0.5f : 1.0f, 1.0f});
	if (!isOverview)
	{
		m_Menu3DObjectsManager->PlayerProfileExit();
	}
	else if (!m_IsFirstLoad)
	{
		m_Menu3DObjectsManager->PlayerProfileEnter();
	}
}

std::string PlayerProfileManager::GetCategoryName(Category inCategory)
{
	const auto index = static_cast<std::size_t>(inCategory);
	return index < std::size(TITLE_KEYS) ? TITLE_KEYS[index] : "";
}
