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

// What the pages of the settings are put together from.
namespace NewMenus::MenuSettings
{

// A switch, with or without a slider. Its page flips the state when it is clicked; this only shows it.
class SettingsToogleButton final : public engine::Component
{
public:
	engine::Ref<engine::Button> m_Button;
	engine::Ref<engine::Slider> m_Slider;
	bool m_IsEnabled = true;

	void Load(bool inEnabledValue, float inSliderValue);
	void SetUpSlider(float inValue);
	// The slider stands at that value while the switch is on, and at 0 otherwise.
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
	bool m_ButtonOffColorRed = true; // or green
};

// A page over the settings. Whoever goes back leaves only the page.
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

// Shows the chosen option of a list, whose options are text keys, in the player's language.
class SettingsDropdown final : public engine::Component
{
public:
	void Localize();

	void HandleEnabled() override;
	void HandleStarted() override { Localize(); }
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void OnValueChanged(int inIndex);
	void HandlePaused(bool inIsPaused);
	engine::Task LateLocalize();

	engine::Ref<engine::Dropdown> m_Dropdown;
	engine::Ref<engine::Label> m_Label;
	engine::Ref<LocalizedText> m_LocalizedText;
	bool isFirstTimeLoad = true; // the first change is the page's own
};

// A row of such a list. What together would be too much for a device can't be chosen together.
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
	void HandleDisabled() override;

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
	std::string m_LabelTextOrig; // the option's key
};

// The opened list itself.
class SettingsDropdownTemplate final : public engine::Component
{
public:
	void HandleEnabled() override;
};

// Says whether the player's id was copied.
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

// Opens a page in the player's browser.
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

// Of a list whose options are text keys. None for a number that it doesn't have.
std::optional<std::string> OptionAt(const engine::Dropdown& inDropdown, int inIndex);
// Nothing happens when it has no such option.
void SelectOption(engine::Dropdown& outDropdown, std::string_view inOption);
void RemoveOption(engine::Dropdown& outDropdown, std::string_view inOption);

// The same colour at rest, under the pointer and pressed.
void PaintButton(engine::Selectable& outButton, const engine::Color& inColor);

} // namespace NewMenus::MenuSettings
