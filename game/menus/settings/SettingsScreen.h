#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Animator;
class Label;
} // namespace engine

class UiToggleGroup;

namespace NewMenus::MenuSettings
{

class SettingsControls;
class SettingsGeneral;

// The settings screen: a row of tabs, and a page for each. What the player changes acts at once; the file is written
// when the screen closes.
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
	// The text key of its title; empty without one.
	static std::string GetCategoryName(Category inCategory);
	// A page within a page closes first.
	void TryClose();
	void QuitSettings();
	void OnLocalize() { ShowTitle(); }

	void HandleEnabled() override;
	void HandleDisabled() override;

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

// Explains the controls by a film of hands and elements.
class Tutorial final : public engine::Component
{
public:
	static inline bool m_IsTutorialActive = false;

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Play();

	engine::Ref<engine::Animator> m_HandAnimator; // a pointing hand
	engine::Ref<engine::Animator> m_ElementsAnimator;
};

} // namespace NewMenus::MenuSettings
