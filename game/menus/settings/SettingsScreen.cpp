#include "game/menus/settings/SettingsScreen.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/core/messages/Messenger.h"
#include "game/core/scene/BuildInformation.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/settings/SettingsControls.h"
#include "game/menus/settings/SettingsGeneral.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/widgets/UiToggle.h"
#include "game/settings/options/SettingsManager.h"

#include <algorithm>
#include <iterator>

using engine::UiManager;

namespace NewMenus::MenuSettings
{

namespace
{

const engine::Registration<SettingsManager> SETTINGS_SCREEN("SettingsManager");

using Category = SettingsManager::Category;
constexpr Category TABS[] = {Category::General, Category::ControlAdjustments, Category::Graphic, Category::AccountInfo};

} // namespace

void SettingsManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ToggleGroup", &SettingsManager::m_ToggleGroup);
	outType.Field("m_CategoryText", &SettingsManager::m_CategoryText);
	outType.Field("m_GeneralOptions", &SettingsManager::m_GeneralOptions);
	outType.Field("m_AccountInfo", &SettingsManager::m_AccountInfo);
	outType.Field("m_ControlAdjustment", &SettingsManager::m_ControlAdjustment);
	outType.Field("m_Graphic", &SettingsManager::m_Graphic);
	outType.Field("m_ServerVersion", &SettingsManager::m_ServerVersion);
	outType.Field("m_SettingsControls", &SettingsManager::m_SettingsControls);
	outType.Field("m_SettingsGeneral", &SettingsManager::m_SettingsGeneral);
	outType.Operation("TryClose", &SettingsManager::TryClose);
	outType.Operation("OnLocalize", &SettingsManager::OnLocalize);
}

void SettingsManager::HandleEnabled()
{
	int id = 0;
	for (const engine::SceneObject* tab : m_ToggleGroup->Holder().Children())
	{
		auto* toggle = tab->GetComponent<UiToggle>();
		toggle->TabId = id++;
		Listen(toggle->onSelectedTab, &SettingsManager::TabSelected);
	}
	if (const std::string& revision = SvnRevisionLoader::LoadRevisionFromResource(); !revision.empty())
	{
		m_ServerVersion->Holder().SetActive(true);
		m_ServerVersion->SetText(revision);
	}
	TabSelected(0);
	Messenger<>::Listen(this, Messages::SettingsClose, &SettingsManager::TryClose);
	Listen(MainMenuManager::OnScreenOpened, &SettingsManager::HandleScreenOpened);
}

// The player may have left for a friend's party without closing the settings.
void SettingsManager::HandleScreenOpened(const std::string&)
{
	if (!m_IsSaved)
	{
		Save();
	}
}

void SettingsManager::Save()
{
	// If the file can't be written, the error is logged and the player still returns to the menu.
	Settings::SettingsManager::Save();
	m_IsSaved = true;
}

void SettingsManager::TabSelected(int inTabId)
{
	m_SelectedTab = inTabId;
	const std::vector<engine::SceneObject*>& tabs = m_ToggleGroup->Holder().Children();
	if (inTabId < 0 || inTabId >= static_cast<int>(std::min(tabs.size(), std::size(TABS))))
	{
		return;
	}
	tabs[static_cast<std::size_t>(inTabId)]->GetComponent<UiToggle>()->SetIsOn(true);
	ShowSettings(TABS[inTabId]);
}

void SettingsManager::ShowSettings(Category inCategory)
{
	m_Category = inCategory;
	ShowTitle();
	m_GeneralOptions->SetActive(inCategory == Category::General);
	m_AccountInfo->SetActive(inCategory == Category::AccountInfo);
	m_ControlAdjustment->SetActive(inCategory == Category::ControlAdjustments);
	m_Graphic->SetActive(inCategory == Category::Graphic);
}

void SettingsManager::ShowTitle()
{
	const std::string key = GetCategoryName(m_Category);
	m_CategoryText->SetText(key.empty() ? std::string() : Utils::GetText(key));
}

std::string SettingsManager::GetCategoryName(Category inCategory)
{
	switch (inCategory)
	{
	case Category::General:
		return "SETTINGS_GENERAL";
	case Category::ControlAdjustments:
		return "SETTINGS_CONTROL_ADJUSTMENTS";
	case Category::Graphic:
		return "SETTINGS_GRAPHIC";
	case Category::AccountInfo:
		return "SETTINGS_SUPPORT";
	default:
		return {};
	}
}

void SettingsManager::TryClose()
{
	if (!m_SettingsControls->TryCloseSubmenus() && !m_SettingsGeneral->TryCloseSubmenus())
	{
		QuitSettings();
	}
}

void SettingsManager::QuitSettings()
{
	Save();
	UiManager::SendGameEvent("OpenMainMenu");
	engine::Scenes::Unload(SCENE);
	UiManager::PlaySound(GlobalStrings::SoundMenuExit);
}

} // namespace NewMenus::MenuSettings
