#include "game/menus/settings/SettingsWidgets.h"

#include "engine/core/Application.h"
#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiManager.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/input/actions/ControllRemapper.h"
#include "game/menus/format/MenuNotices.h"
#include "game/menus/widgets/LocalizedText.h"
#include "game/settings/options/VideoSettings.h"

#include <algorithm>

using Settings::VideoSettings;

namespace NewMenus::MenuSettings
{

namespace
{

const engine::Registration<SettingsToogleButton> TOGGLE_BUTTON("SettingsToogleButton");
const engine::Registration<SettingsSubPage> SUB_PAGE("SettingsSubPage");
const engine::Registration<SettingsDropdown> DROPDOWN("SettingsDropdown");
const engine::Registration<SettingsDropdownItem> DROPDOWN_ITEM("SettingsDropdownItem");
const engine::Registration<SettingsDropdownTemplate> DROPDOWN_TEMPLATE("SettingsDropdownTemplate");
const engine::Registration<SettingsCopyButton> COPY_BUTTON("SettingsCopyButton");
const engine::Registration<SettingsURLButton> URL_BUTTON("SettingsURLButton");

int FindOption(const engine::Dropdown& inDropdown, std::string_view inOption)
{
	const std::vector<std::string>& options = inDropdown.Options();
	const auto found = std::find(options.begin(), options.end(), inOption);
	return found != options.end() ? static_cast<int>(found - options.begin()) : -1;
}

} // namespace

std::optional<std::string> OptionAt(const engine::Dropdown& inDropdown, int inIndex)
{
	const std::vector<std::string>& options = inDropdown.Options();
	return inIndex >= 0 && inIndex < static_cast<int>(options.size())
	           ? std::optional(options[static_cast<std::size_t>(inIndex)])
	           : std::nullopt;
}

void SelectOption(engine::Dropdown& outDropdown, std::string_view inOption)
{
	if (const int index = FindOption(outDropdown, inOption); index >= 0)
	{
		outDropdown.SetValue(index);
	}
}

void RemoveOption(engine::Dropdown& outDropdown, std::string_view inOption)
{
	outDropdown.RemoveOption(FindOption(outDropdown, inOption));
}

void PaintButton(engine::Selectable& outButton, const engine::Color& inColor)
{
	engine::StateColors colors = outButton.Colors();
	colors.Normal = colors.Highlighted = colors.Pressed = inColor;
	outButton.SetColors(colors);
}

// --- Toggle button ---

void SettingsToogleButton::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Button", &SettingsToogleButton::m_Button);
	outType.Field("m_Slider", &SettingsToogleButton::m_Slider);
	outType.Field("m_LocalizedText", &SettingsToogleButton::m_LocalizedText);
	outType.Field("m_IconImageOn", &SettingsToogleButton::m_IconImageOn);
	outType.Field("m_IconImageOff", &SettingsToogleButton::m_IconImageOff);
	outType.Field("m_SettingsOn", &SettingsToogleButton::m_SettingsOn);
	outType.Field("m_SettingsOff", &SettingsToogleButton::m_SettingsOff);
	outType.Field("m_ButtonOffColorRed", &SettingsToogleButton::m_ButtonOffColorRed);
	outType.Field("m_IsEnabled", &SettingsToogleButton::m_IsEnabled);
}

void SettingsToogleButton::HandleEnabled()
{
	if (m_Button)
	{
		m_Button->OnClicked.Add(&SettingsToogleButton::PlayButtonSound);
	}
}

void SettingsToogleButton::HandleDisabled()
{
	if (m_Button)
	{
		m_Button->OnClicked.Remove(&SettingsToogleButton::PlayButtonSound);
	}
}

void SettingsToogleButton::PlayButtonSound()
{
	engine::UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
}

void SettingsToogleButton::Load(bool inEnabledValue, float inSliderValue)
{
	m_IsEnabled = inEnabledValue;
	SetUpSlider(inSliderValue);
	SetUpButton(inSliderValue);
}

void SettingsToogleButton::SetUpSlider(float inValue)
{
	if (m_Slider)
	{
		m_Slider->SetValue(inValue);
	}
}

void SettingsToogleButton::SetUpButton(float inSliderValue)
{
	if (m_Button)
	{
		PaintButton(*m_Button, m_IsEnabled           ? ColorDefs::SettingsBlue
		                       : m_ButtonOffColorRed ? ColorDefs::SettingsRed
		                                             : ColorDefs::SettingsGreen);
	}
	if (m_LocalizedText)
	{
		m_LocalizedText->SetKey(m_IsEnabled ? m_SettingsOn : m_SettingsOff);
	}
	SetUpSlider(m_IsEnabled ? inSliderValue : 0.0f);
	if (m_Button && m_Slider)
	{
		m_Slider->SetInteractable(m_IsEnabled); // has no effect while switched off
	}
	if (m_IconImageOn)
	{
		m_IconImageOn->SetActive(m_IsEnabled);
	}
	if (m_IconImageOff)
	{
		m_IconImageOff->SetActive(!m_IsEnabled);
	}
}

// --- Sub-page ---

void SettingsSubPage::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Close", &SettingsSubPage::m_Close);
}

// Disables the menu's own back handling, which runs first and would close the settings.
void SettingsSubPage::HandleEnabled()
{
	Messenger<bool>::Broadcast(Messages::VoidTouchEnable, false);
	Listen(engine::UiManager::OnBackPressed, &SettingsSubPage::HandleBack);
}

void SettingsSubPage::HandleDisabled()
{
	Messenger<bool>::Broadcast(Messages::VoidTouchEnable, true);
}

void SettingsSubPage::HandleBack()
{
	if (!ControllRemapper::IsWaitingForInput())
	{
		m_Close->Click();
	}
}

// --- Dropdown ---

void SettingsDropdown::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Dropdown", &SettingsDropdown::m_Dropdown);
	outType.Field("m_Label", &SettingsDropdown::m_Label);
	outType.Field("m_LocalizedText", &SettingsDropdown::m_LocalizedText);
}

void SettingsDropdown::HandleEnabled()
{
	Listen(m_Dropdown->OnValueChanged, &SettingsDropdown::OnValueChanged);
	Listen(engine::Application::OnPaused, &SettingsDropdown::HandlePaused);
}

void SettingsDropdown::Localize()
{
	const auto chosen = static_cast<std::size_t>(m_Dropdown->Value());
	if (m_LocalizedText->IsEnabled() && chosen < m_Dropdown->Options().size())
	{
		m_LocalizedText->SetKey(m_Dropdown->Options()[chosen]);
	}
}

void SettingsDropdown::OnValueChanged(int)
{
	Localize();
	if (!std::exchange(isFirstTimeLoad, false))
	{
		engine::UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
	}
}

void SettingsDropdown::HandlePaused(bool inIsPaused)
{
	if (!inIsPaused)
	{
		StartTask(LateLocalize());
	}
}

engine::Task SettingsDropdown::LateLocalize()
{
	co_await engine::NextFrame();
	Localize();
}

void SettingsDropdownItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Toogle", &SettingsDropdownItem::m_Toogle);
	outType.Field("m_Image", &SettingsDropdownItem::m_Image);
	outType.Field("m_Label", &SettingsDropdownItem::m_Label);
	outType.Field("m_LocalizedText", &SettingsDropdownItem::m_LocalizedText);
	outType.Field("m_ChangeImageColor", &SettingsDropdownItem::m_ChangeImageColor);
	outType.Field("m_DropdownType", &SettingsDropdownItem::m_DropdownType);
}

void SettingsDropdownItem::HandleEnabled()
{
	Listen(m_Toogle->OnValueChanged, &SettingsDropdownItem::OnValueChanged);
}

void SettingsDropdownItem::HandleStarted()
{
	m_LabelTextOrig = m_Label->Text();
	if (m_LocalizedText && m_LocalizedText->IsEnabled())
	{
		m_LocalizedText->SetKey(m_LabelTextOrig);
	}
	GrayOutDangerousSettings();
	if (m_Image && m_Image->Sprite() != nullptr)
	{
		m_Image->SetNativeSize();
	}
}

void SettingsDropdownItem::GrayOutDangerousSettings()
{
	const bool isTooMuch = (m_DropdownType == DropdownType::FPS && m_LabelTextOrig == "60 FPS" &&
	                        VideoSettings::m_Graphics.Value() == Settings::BasicVideoQuality::High) ||
	                       (m_DropdownType == DropdownType::VideoQuality && m_LabelTextOrig == "SETTINGS_HIGH" &&
	                        VideoSettings::m_Vsync.Value() == 1);
	// Phones would get too hot.
	if (isTooMuch && engine::Device::IsMobile())
	{
		m_Toogle->SetInteractable(false);
	}
}

void SettingsDropdownItem::OnValueChanged(bool inIsOn)
{
	ColorGraphic(inIsOn, *m_Label);
	if (m_ChangeImageColor && m_Image)
	{
		ColorGraphic(inIsOn, *m_Image);
	}
}

void SettingsDropdownItem::ColorGraphic(bool inIsOn, engine::Graphic& outGraphic)
{
	outGraphic.SetAlpha(inIsOn ? 1.0f : 0.25f);
}

void SettingsDropdownTemplate::HandleEnabled()
{
	engine::UiManager::PlaySound(GlobalStrings::SoundSelectionNext);
}

// --- Buttons ---

void SettingsCopyButton::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Button", &SettingsCopyButton::m_Button);
	outType.Field("m_LocalizedText", &SettingsCopyButton::m_LocalizedText);
	outType.Field("m_SettingsOn", &SettingsCopyButton::m_SettingsOn);
	outType.Field("m_SettingsOff", &SettingsCopyButton::m_SettingsOff);
}

void SettingsCopyButton::HandleEnabled()
{
	Show(ColorDefs::SettingsBlue, m_SettingsOn);
}

void SettingsCopyButton::SetUpButton()
{
	Show(ColorDefs::SettingsGreen, m_SettingsOff);
}

void SettingsCopyButton::Show(const engine::Color& inColor, const std::string& inKey)
{
	PaintButton(*m_Button, inColor);
	m_LocalizedText->SetKey(inKey);
}

void SettingsURLButton::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Button", &SettingsURLButton::m_Button);
	outType.Field("m_URL", &SettingsURLButton::m_URL);
}

void SettingsURLButton::HandleStarted()
{
	m_Button->OnClicked.Add(this, &SettingsURLButton::OpenSite);
}

void SettingsURLButton::OpenSite()
{
	engine::UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
	Utils::OpenPage(m_URL);
}

} // namespace NewMenus::MenuSettings
