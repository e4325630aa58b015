/*
 * Declares the controls page of the settings menu, a component whose widget references are
 * registered by name in Describe and used from HandleStarted on. Its public methods open sub-pages
 * or the tutorial and close them again, while the private ones carry values between the widgets
 * and the static settings in Controlls. Two strings remember the current shoot mode's tutorial
 * step and text key, so the tutorial button and a language change can use them later.
 */
#pragma once

#include "engine/core/Component.h"
#include "game/settings/controls/Controlls.h"

#include <string>

namespace engine
{
class Button;
class Dropdown;
} // namespace engine

namespace NewMenus::MenuSettings
{

class SettingButtonLayout;
class SettingsToogleButton;

// Settings page for the controls. Sub-pages for the touch buttons and the gamepad open over it.
class SettingsControls final : public engine::Component
{
public:
	// These strings are dropdown options and text keys at once. Changing one here without changing
	// the dropdown's option and the text would break the match between them.
	static constexpr const char* ShootModeTouch3D = "SETTINGS_SHOOTMODE_3DTOUCH";
	static constexpr const char* ShootModeDoubleTap = "SETTINGS_SHOOTMODE_DOUBLETAP";
	static constexpr const char* ShootModeButton = "SETTINGS_SHOOTMODE_BUTTON";

	static bool TouchPressureSupported();

	void SetFire2ButtonEnable();
	void ShowShootTutorial();
	// Static, so the tutorial's closing callback can call it without holding a reference to the
	// page.
	static void LoadSettingsAgain();
	void ShowButtonLayout();
	void ShowMoveButtonsLayout();
	void ShowGamepadConfiguration();
	// Returns false if none was open.
	bool TryCloseSubmenus();
	// Rebuilds the how-to label, which is put together in code from translated texts. Does nothing
	// before the first label has been set.
	void OnLocalize();

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	static bool HapticFeedbackSupported() { return true; }
	static const char* ToShootModeString(Settings::Controlls::ShootMode inMode);
	const std::string& TutorialForCurrentShootingMode() const { return m_TutorialForCurrentShootingMode; }

private:
	using Switch = Settings::SettingsBase::Value<bool>;
	using Number = Settings::SettingsBase::Value<float>;

	void LoadFromSettings();
	void SetInvertLookEnabled();
	void SetFastTurn();
	void SetAutoAimEnable();
	void HapticFeedback();
	void SwitchTouchScreen();
	// Inverts the button's state, stores the new state in the setting and redraws the button, in
	// that order.
	static void Flip(SettingsToogleButton& outButton, Switch& outSwitch);
	// Writes the slider's value, clamped to these limits, to the setting whenever it changes.
	static void Bind(const SettingsToogleButton& inButton, Number& outSetting, float inMin, float inMax);
	// Takes an index into the options as they are now, which may be fewer than there are modes.
	void ItemSelectedShootMode(int inIndex);
	// Expects a text key such as ShootModeButton, not a translated name.
	void SetHowToButton(const std::string& inShootModeString);
	// Opens the page if it is closed and closes it if it is open.
	static void TogglePage(engine::SceneObject& outPage);

	engine::Ref<SettingsToogleButton> m_InvertLookToogleButton;
	engine::Ref<SettingsToogleButton> m_FastTurnToggleButton;
	engine::Ref<SettingsToogleButton> m_AutoAimToggleButton;
	engine::Ref<SettingsToogleButton> m_SwitchScreenSidesToggleButton;
	engine::Ref<SettingsToogleButton> m_AimAccelerationToogleButton;
	engine::Ref<SettingsToogleButton> m_TouchSensitivityToogleButton;
	engine::Ref<SettingsToogleButton> m_AimSensitivityGamePadToogleButton;
	engine::Ref<SettingsToogleButton> m_RunSensivityGamepadToogleButton;
	engine::Ref<SettingsToogleButton> m_Fire2ButtonToogleButton;
	engine::Ref<SettingsToogleButton> m_HapticFeedbackButton;
	engine::Ref<SettingsToogleButton> m_HowToButton;
	engine::Ref<engine::Dropdown> m_ShootModeDropdown;

	engine::Ref<SettingButtonLayout> m_SettingLayout;
	engine::Ref<engine::SceneObject> m_ButtonLayoutGO;
	engine::Ref<engine::SceneObject> m_MoveButtonsGO;
	engine::Ref<engine::SceneObject> m_GamepadConfigurationGO;
	engine::Ref<engine::Button> m_ButtonLayoutButton;
	engine::Ref<engine::Button> m_ButtonMoveButtons;
	engine::Ref<engine::Button> m_ButtonGamepadConfiguration;

	std::string m_TutorialForCurrentShootingMode; // tutorial step that explains it
	// Text key from the last SetHowToButton call; empty until the settings are loaded.
	std::string m_HowToButtonLastString;
};

} // namespace NewMenus::MenuSettings
