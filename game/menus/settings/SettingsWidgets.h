#pragma once

#include "engine/core/Component.h"

#include <optional>
#include <string>
#include <string_view>

namespace engine
{
class Button;
class Dropdown;
class Graphic;
class Image;
class Label;
class Selectable;
class Slider;
class Toggle;
struct Color;
} // namespace engine

class LocalizedText;

// Widgets of the settings pages.
namespace NewMenus::MenuSettings
{

// Toggle button, optionally with a slider. The page changes the state on a click; this class only displays it.
class SettingsToogleButton final : public engine::Component
{
public:
	engine::Ref<engine::Button> m_Button;
	engine::Ref<engine::Slider> m_Slider;
	bool m_IsEnabled = true;

	void Load(bool inEnabledValue, float inSliderValue);
	void SetUpSlider(float inValue);
	// inSliderValue is shown while the button is on, otherwise 0.
	void SetUpButton(float inSliderValue);
	static void PlayButtonSound();

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<LocalizedText> m_LocalizedText;
	engine::Ref<engine::SceneObject> m_IconImageOn;
	engine::Ref<engine::SceneObject> m_IconImageOff;
	std::string m_SettingsOn = "SETTINGS_ON";
	std::string m_SettingsOff = "SETTINGS_OFF";
	bool m_ButtonOffColorRed = true; // otherwise green
};

// Sub-page over the settings. The back key closes only the sub-page.
class SettingsSubPage final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleBack();

	engine::Ref<engine::Button> m_Close;
};

// Localises the selected option of a dropdown whose options are text keys.
class SettingsDropdown final : public engine::Component
{
public:
	void Localize();

	void HandleEnabled() override;
	void HandleStarted() override { Localize(); }

	static void Describe(engine::TypeDescription& outType);

private:
	void OnValueChanged(int inIndex);
	void HandlePaused(bool inIsPaused);
	engine::Task LateLocalize();

	engine::Ref<engine::Dropdown> m_Dropdown;
	engine::Ref<engine::Label> m_Label;
	engine::Ref<LocalizedText> m_LocalizedText;
	bool isFirstTimeLoad = true; // the page makes the first change itself
};

// Row of such a dropdown. Disables options that would overload the device in combination.
class SettingsDropdownItem final : public engine::Component
{
public:
	enum class DropdownType
	{
		None = 0,
		VideoQuality = 1,
		FPS = 2
	};

	void HandleStarted() override;
	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void GrayOutDangerousSettings();
	void OnValueChanged(bool inIsOn);
	static void ColorGraphic(bool inIsOn, engine::Graphic& outGraphic);

	engine::Ref<engine::Toggle> m_Toogle;
	engine::Ref<engine::Image> m_Image;
	engine::Ref<engine::Label> m_Label;
	engine::Ref<LocalizedText> m_LocalizedText;
	bool m_ChangeImageColor = false;
	DropdownType m_DropdownType = DropdownType::None;
	std::string m_LabelTextOrig; // text key of the option
};

// The opened dropdown.
class SettingsDropdownTemplate final : public engine::Component
{
public:
	void HandleEnabled() override;
};

// Button that copies the player's ID, and shows whether it was copied.
class SettingsCopyButton final : public engine::Component
{
public:
	engine::Ref<engine::Button> m_Button;

	void SetUpButton();

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void Show(const engine::Color& inColor, const std::string& inKey);

	engine::Ref<LocalizedText> m_LocalizedText;
	std::string m_SettingsOn = "SETTINGS_COPY_PLAYER_ID";
	std::string m_SettingsOff = "SETTINGS_COPIED_PLAYER_ID";
};

// Opens a web page in the browser.
class SettingsURLButton final : public engine::Component
{
public:
	void OpenSite();

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Button> m_Button;
	std::string m_URL;
};

// Returns the text key of an option, or std::nullopt if the index is out of range.
std::optional<std::string> OptionAt(const engine::Dropdown& inDropdown, int inIndex);
// Do nothing if there is no such option.
void SelectOption(engine::Dropdown& outDropdown, std::string_view inOption);
void RemoveOption(engine::Dropdown& outDropdown, std::string_view inOption);

// Sets the colour for the normal, highlighted and pressed states.
void PaintButton(engine::Selectable& outButton, const engine::Color& inColor);

} // namespace NewMenus::MenuSettings
