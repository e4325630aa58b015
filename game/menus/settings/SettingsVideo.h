#pragma once

#include "engine/core/Component.h"
#include "game/settings/options/SettingsBase.h"
#include "game/settings/options/VideoQualities.h"

namespace engine
{
class Dropdown;
class Label;
} // namespace engine

namespace NewMenus::MenuSettings
{

class SettingsToogleButton;

// Settings page for graphics quality and frame rate.
class SettingsVideo final : public engine::Component
{
public:
	static constexpr const char* SettingsLow = "SETTINGS_LOW";
	static constexpr const char* SettingsNormal = "SETTINGS_NORMAL";
	static constexpr const char* SettingsHigh = "SETTINGS_HIGH";
	static constexpr const char* SettingsUltra = "SETTINGS_ULTRA";
	static constexpr const char* SettingsAuto = "SETTINGS_AUTO";

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	using Quality = Settings::BasicVideoQuality;

	void LoadFromSettings();
	void RemoveUltraQualityOnMobile();
	void ItemSelected(int inIndex);
	void SelectAutomatic();
	void SetQuality(Quality inQuality);
	void ShowSupportedQualityWarning(Quality inLevel);
	void FPSItemSelected(int inIndex);
	void ItemSelected(int inIndex, Settings::SettingsBase::Value<int>& outValue);
	void ShowFPSWarning(int inValue);
	void ShowWarning(const char* inKey);
	void OnGetRemoteTuningSettings(Quality inLevel);

	engine::Ref<engine::Dropdown> m_VideoQuality;
	engine::Ref<engine::Dropdown> m_FPS;
	engine::Ref<SettingsToogleButton> m_MetalToogleButton;
	engine::Ref<SettingsToogleButton> m_ReplayKitToogleButton;
	engine::Ref<engine::Label> m_WarningText;
	engine::Ref<engine::SceneObject> m_PhoneRule;
};

} // namespace NewMenus::MenuSettings
