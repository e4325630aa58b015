#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Label;
}

class UiToggleGroup;

namespace NewMenus::MenuSettings
{

class SettingsControls;
class SettingsGeneral;

// The settings screen: a row of tabs with a page for each. Changes take effect immediately; the file is written when
// the screen closes.
class SettingsManager final : public engine::Component
{
public:
	enum class Category
	{
		General = 0,
		ControlAdjustments = 1,
		Graphic = 2,
		Tutorial = 3,
		AccountInfo = 4
	};

	static constexpr const char* SCENE = "NewSettings";

	void TabSelected(int inTabId);
	void ShowSettings(Category inCategory);
	// Returns the text key of its title, or an empty string if it has none.
	static std::string GetCategoryName(Category inCategory);
	// Closes an open sub-page first.
	void TryClose();
	void QuitSettings();
	void OnLocalize() { ShowTitle(); }

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleScreenOpened(const std::string& inName);
	void ShowTitle();
	void Save();

	engine::Ref<UiToggleGroup> m_ToggleGroup;
	engine::Ref<engine::Label> m_CategoryText;
	engine::Ref<engine::SceneObject> m_GeneralOptions;
	engine::Ref<engine::SceneObject> m_AccountInfo;
	engine::Ref<engine::SceneObject> m_ControlAdjustment;
	engine::Ref<engine::SceneObject> m_Graphic;
	engine::Ref<engine::Label> m_ServerVersion;
	engine::Ref<SettingsControls> m_SettingsControls;
	engine::Ref<SettingsGeneral> m_SettingsGeneral;
	bool m_IsSaved = false;
	int m_SelectedTab = 0;
	Category m_Category = Category::General;
};

} // namespace NewMenus::MenuSettings
