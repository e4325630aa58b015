/*
 * Connects the widgets of the controls page to the values in Controlls. HandleStarted first fills
 * the widgets from the stored values and then attaches the handlers, which write a change straight
 * to its setting, without an apply step. On/off switches go through Flip and number sliders
 * through Bind. The shoot mode goes through a table that links the stored mode, its dropdown key
 * and its tutorial step. The remaining methods open and close the sub-pages and the tutorial,
 * which replaces the settings screen until it calls LoadSettingsAgain.
 */
#include "game/menus/settings/SettingsControls.h"

#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiManager.h"
#include "game/core/messages/Messenger.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/settings/SettingButtonLayout.h"
#include "game/menus/settings/SettingsWidgets.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shell/TutorialManager.h"

#include <algorithm>
#include <limits>

using engine::UiManager;
using Settings::Controlls;
using ShootMode = Settings::Controlls::ShootMode;

namespace NewMenus::MenuSettings
{

namespace
{

const engine::Registration<SettingsControls> SETTINGS_CONTROLS("SettingsControls");

// Ties together the three forms of a shoot mode: the stored value, the dropdown option and the
// tutorial step. A new mode needs a row here, or FindMode treats it as the first row.
struct ShootModeRow
{
	ShootMode Mode;
	// Serves both as the dropdown option that is compared and as the text key for the mode's name
	// on the how-to button.
	const char* Key;
	const char* TutorialStep;
};
// The first one is the fallback for unknown modes.
constexpr ShootModeRow SHOOT_MODES[] = {
    {ShootMode::Button, SettingsControls::ShootModeButton, "Tutorial_Step_2"},
    {ShootMode::Touch3D, SettingsControls::ShootModeTouch3D, "Tutorial_Step_2_3"},
    {ShootMode::DoubleTap, SettingsControls::ShootModeDoubleTap, "Tutorial_Step_2_2"},
};

// Returns a reference into the constant table, so it stays valid after the call. A search without
// a match gives the Button row, never an error.
template <class Condition>
const ShootModeRow& FindMode(Condition inCondition)
{
	const auto found = std::find_if(std::begin(SHOOT_MODES), std::end(SHOOT_MODES), inCondition);
	return found != std::end(SHOOT_MODES) ? *found : SHOOT_MODES[0];
}

// Returns nullptr if there is no main menu.
TutorialManager* FindTutorial()
{
	const MainMenuManager* menu = MainMenuManager::Instance();
	return menu != nullptr ? menu->GetComponent<TutorialManager>() : nullptr;
}

} // namespace

void SettingsControls::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_InvertLookToogleButton", &SettingsControls::m_InvertLookToogleButton);
	outType.Field("m_FastTurnToggleButton", &SettingsControls::m_FastTurnToggleButton);
	outType.Field("m_AutoAimToggleButton", &SettingsControls::m_AutoAimToggleButton);
	outType.Field("m_SwitchScreenSidesToggleButton", &SettingsControls::m_SwitchScreenSidesToggleButton);
	outType.Field("m_AimAccelerationToogleButton", &SettingsControls::m_AimAccelerationToogleButton);
	outType.Field("m_TouchSensitivityToogleButton", &SettingsControls::m_TouchSensitivityToogleButton);
	outType.Field("m_AimSensitivityGamePadToogleButton", &SettingsControls::m_AimSensitivityGamePadToogleButton);
	outType.Field("m_RunSensivityGamepadToogleButton", &SettingsControls::m_RunSensivityGamepadToogleButton);
	outType.Field("m_Fire2ButtonToogleButton", &SettingsControls::m_Fire2ButtonToogleButton);
	outType.Field("m_HapticFeedbackButton", &SettingsControls::m_HapticFeedbackButton);
	outType.Field("m_HowToButton", &SettingsControls::m_HowToButton);
	outType.Field("m_ShootModeDropdown", &SettingsControls::m_ShootModeDropdown);
	outType.Field("m_SettingLayout", &SettingsControls::m_SettingLayout);
	outType.Field("m_ButtonLayoutGO", &SettingsControls::m_ButtonLayoutGO);
	outType.Field("m_MoveButtonsGO", &SettingsControls::m_MoveButtonsGO);
	outType.Field("m_GamepadConfigurationGO", &SettingsControls::m_GamepadConfigurationGO);
	outType.Field("m_ButtonLayoutButton", &SettingsControls::m_ButtonLayoutButton);
	outType.Field("m_ButtonMoveButtons", &SettingsControls::m_ButtonMoveButtons);
	outType.Field("m_ButtonGamepadConfiguration", &SettingsControls::m_ButtonGamepadConfiguration);
	// HandleStarted attaches no click handler for this switch, unlike the other switches; the
	// operation is exposed by name here instead.
	outType.Operation("SetFire2ButtonEnable", &SettingsControls::SetFire2ButtonEnable);
	outType.Operation("ShowMoveButtonsLayout", &SettingsControls::ShowMoveButtonsLayout);
	outType.Operation("ShowGamepadConfiguration", &SettingsControls::ShowGamepadConfiguration);
	// LanguageSelection calls "OnLocalize" by this name, so the string has to match on both sides.
	outType.Operation("OnLocalize", &SettingsControls::OnLocalize);
}

void SettingsControls::HandleStarted()
{
	// Comes before the handlers are attached, so changes made to the widgets while loading don't
	// reach them and aren't written back as player input.
	LoadFromSettings();
	// The full float range means no real limit: the clamp in Bind returns any finite value
	// unchanged.
	Bind(*m_AimAccelerationToogleButton, Controlls::m_AimAcceleration, -std::numeric_limits<float>::max(),
	     std::numeric_limits<float>::max());
	Bind(*m_TouchSensitivityToogleButton, Controlls::m_AimSensitivity, 0.1f, 1.0f);
	Bind(*m_AimSensitivityGamePadToogleButton, Controlls::m_AimSensitivityGamePad, 0.1f, 1.0f);
	// A narrower range than the two above: a slider value of 0.3 is stored as 0.5, and 0.95 as
	// 0.9.
	Bind(*m_RunSensivityGamepadToogleButton, Controlls::m_RunSensitivityGamePad, 0.5f, 0.9f);

	m_InvertLookToogleButton->m_Button->OnClicked.Add(this, &SettingsControls::SetInvertLookEnabled);
	m_FastTurnToggleButton->m_Button->OnClicked.Add(this, &SettingsControls::SetFastTurn);
	m_HapticFeedbackButton->m_Button->OnClicked.Add(this, &SettingsControls::HapticFeedback);
	m_HowToButton->m_Button->OnClicked.Add(this, &SettingsControls::ShowShootTutorial);
	m_AutoAimToggleButton->m_Button->OnClicked.Add(this, &SettingsControls::SetAutoAimEnable);
	m_SwitchScreenSidesToggleButton->m_Button->OnClicked.Add(this, &SettingsControls::SwitchTouchScreen);
	m_ButtonLayoutButton->OnClicked.Add(this, &SettingsControls::ShowButtonLayout);
	m_ButtonMoveButtons->OnClicked.Add(this, &SettingsControls::ShowMoveButtonsLayout);
	m_ButtonGamepadConfiguration->OnClicked.Add(this, &SettingsControls::ShowGamepadConfiguration);
	m_ShootModeDropdown->OnValueChanged.Add(this, &SettingsControls::ItemSelectedShootMode);
}

void SettingsControls::LoadFromSettings()
{
	m_InvertLookToogleButton->Load(Controlls::m_InvertVertical.Value(), 0.0f);
	m_FastTurnToggleButton->Load(Controlls::m_FastTurn.Value(), 1.0f);
	m_HapticFeedbackButton->Load(Controlls::m_HapticFeedback.Value(), 1.0f);
	m_AutoAimToggleButton->Load(Controlls::m_AutoAim.Value(), 0.0f);
	m_SwitchScreenSidesToggleButton->Load(Controlls::m_SwitchTouchSides.Value(), 0.0f);
	m_Fire2ButtonToogleButton->Load(Controlls::m_Fire2Button.Value(), 0.0f);

	if (!TouchPressureSupported())
	{
		// Done before SelectOption below, because removing an entry can shift the positions of
		// those after it.
		RemoveOption(*m_ShootModeDropdown, ShootModeTouch3D);
	}
	// Shows a mode that this device supports, but doesn't change the stored one.
	const ShootMode stored = Controlls::m_ShootMode.Value();
	// Example: with Touch3D stored and no pressure support, mode becomes Button, so the page shows
	// ShootModeButton and uses "Tutorial_Step_2", while the setting still holds Touch3D. It is
	// overwritten once the player picks a mode.
	const ShootMode mode = stored == ShootMode::Touch3D && !TouchPressureSupported() ? ShootMode::Button : stored;
	const ShootModeRow& row = FindMode([mode](const ShootModeRow& inRow) { return inRow.Mode == mode; });
	m_TutorialForCurrentShootingMode = row.TutorialStep;
	SelectOption(*m_ShootModeDropdown, row.Key);
	SetHowToButton(row.Key);

	// These four numbers have no stored on/off switch, so a constant true is passed. The handlers
	// from Bind write nothing while a button's m_IsEnabled is false.
	m_AimAccelerationToogleButton->Load(true, Controlls::m_AimAcceleration.Value());
	m_TouchSensitivityToogleButton->Load(true, Controlls::m_AimSensitivity.Value());
	m_AimSensitivityGamePadToogleButton->Load(true, Controlls::m_AimSensitivityGamePad.Value());
	m_RunSensivityGamepadToogleButton->Load(true, Controlls::m_RunSensitivityGamePad.Value());
}

void SettingsControls::Bind(const SettingsToogleButton& inButton, Number& outSetting, float inMin, float inMax)
{
	// The setting is captured by reference and so must outlive the slider's handler; the callers
	// pass static members of Controlls. The button is held as a Ref and tested before use, since
	// the handler can be called long after Bind has returned.
	inButton.m_Slider->OnValueChanged.Add([&outSetting, inMin, inMax, button = engine::Ref(&inButton)](float inValue) {
		if (button && button->m_IsEnabled)
		{
			// With limits 0.1 and 1.0, a slider value of 0.05 is stored as 0.1. The slider itself
			// isn't moved to the clamped value here.
			outSetting.SetValue(std::clamp(inValue, inMin, inMax));
		}
	});
}

void SettingsControls::Flip(SettingsToogleButton& outButton, Switch& outSwitch)
{
	// The button's state is the source for the two steps below, so it has to change first: an
	// enabled button becomes false, false is stored, and the button is then redrawn as off.
	outButton.m_IsEnabled = !outButton.m_IsEnabled;
	outSwitch.SetValue(outButton.m_IsEnabled);
	// Passes 0 because these switches have no number to show; the audio page passes its stored
	// volume at this point.
	outButton.SetUpButton(0.0f);
}

void SettingsControls::SetInvertLookEnabled()
{
	Flip(*m_InvertLookToogleButton, Controlls::m_InvertVertical);
}

void SettingsControls::SetFastTurn()
{
	Flip(*m_FastTurnToggleButton, Controlls::m_FastTurn);
}

void SettingsControls::SetAutoAimEnable()
{
	Flip(*m_AutoAimToggleButton, Controlls::m_AutoAim);
}

void SettingsControls::HapticFeedback()
{
	Flip(*m_HapticFeedbackButton, Controlls::m_HapticFeedback);
}

void SettingsControls::SwitchTouchScreen()
{
	Flip(*m_SwitchScreenSidesToggleButton, Controlls::m_SwitchTouchSides);
}

void SettingsControls::SetFire2ButtonEnable()
{
	Flip(*m_Fire2ButtonToogleButton, Controlls::m_Fire2Button);
}

bool SettingsControls::TouchPressureSupported()
{
	return engine::Device::Facts().HasTouchPressure;
}

// Gives the Button key for a mode that isn't in the table.
const char* SettingsControls::ToShootModeString(ShootMode inMode)
{
	return FindMode([inMode](const ShootModeRow& inRow) { return inRow.Mode == inMode; }).Key;
}

void SettingsControls::ItemSelectedShootMode(int inIndex)
{
	// Goes by the option's text and not by its index, because LoadFromSettings may have removed an
	// entry, and the index then no longer tells which mode is meant.
	const std::optional<std::string> option = OptionAt(*m_ShootModeDropdown, inIndex);
	if (!option)
	{
		// An index without an option leaves the stored mode, the tutorial step and the label as
		// they were.
		return;
	}
	// Key is a plain C string, but the other side is a std::string, so this compares the
	// characters and not the pointers.
	const ShootModeRow& row = FindMode([&option](const ShootModeRow& inRow) { return inRow.Key == *option; });
	m_TutorialForCurrentShootingMode = row.TutorialStep;
	SetHowToButton(*option);
	// Stores the mode of the row that was found, so the setting and the tutorial step always come
	// from the same row.
	Controlls::m_ShootMode.SetValue(row.Mode);
}

// On mobile the label is the how-to text, a space and the translated mode name. Elsewhere it is a
// fixed text about the keys, and the mode has no influence on it.
void SettingsControls::SetHowToButton(const std::string& inShootModeString)
{
	using TextLocalization::TextBase;
	// Keeps the key and not the translated text, so that OnLocalize can build the label again in
	// another language. OnLocalize passes this very field, so the string may be assigned to
	// itself, which std::string allows.
	m_HowToButtonLastString = inShootModeString;
	m_HowToButton->m_Button->GetComponentInChildren<engine::Label>(true)->SetText(
	    engine::Device::IsMobile()
	        ? TextBase::GetRaw("SETTINGS_HOW_TO").value_or("") + " " + TextBase::GetRaw(inShootModeString).value_or("")
	        : TextBase::GetRaw("SETTINGS_HOW_TO_KEYS").value_or(""));
}

void SettingsControls::OnLocalize()
{
	// The key is empty until LoadFromSettings has run, so a language change that arrives earlier
	// is skipped; the label is built on loading anyway.
	if (!m_HowToButtonLastString.empty())
	{
		SetHowToButton(m_HowToButtonLastString);
	}
}

void SettingsControls::ShowShootTutorial()
{
	TutorialManager* tutorial = FindTutorial();
	if (tutorial == nullptr)
	{
		// Leaves before the settings are hidden. Otherwise they would vanish with no tutorial to
		// bring them back.
		return;
	}
	UiManager::Hide("Settings");
	// Otherwise a tap that turns the tutorial's page would also close the settings.
	Messenger<bool>::Broadcast(Messages::VoidTouchEnable, false);
	if (engine::Device::IsMobile())
	{
		// Shows just the step of the selected mode, for example "Tutorial_Step_2_2" for DoubleTap.
		// The callback captures nothing and calls a static method, so it doesn't depend on this
		// component still existing.
		tutorial->ShowSingleStep(m_TutorialForCurrentShootingMode, [] { LoadSettingsAgain(); });
	}
	else
	{
		// The keys don't fit on one page.
		tutorial->ShowMenuTutorial([] { LoadSettingsAgain(); });
	}
}

void SettingsControls::LoadSettingsAgain()
{
	UiManager::Show("Settings");
}

// Works from the page's current state, so a second press on the same button closes the page again.
void SettingsControls::TogglePage(engine::SceneObject& outPage)
{
	outPage.SetActive(!outPage.IsActive());
	UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
}

void SettingsControls::ShowButtonLayout()
{
	TogglePage(*m_ButtonLayoutGO);
}

void SettingsControls::ShowMoveButtonsLayout()
{
	TogglePage(*m_MoveButtonsGO);
}

void SettingsControls::ShowGamepadConfiguration()
{
	TogglePage(*m_GamepadConfigurationGO);
}

// Closes both the layout page and the tutorial if both are open, instead of stopping at the first.
bool SettingsControls::TryCloseSubmenus()
{
	// Noted before Back() is called, so the result tells what was open on entry, whatever Back()
	// changes.
	const bool hasLayout = m_ButtonLayoutGO->IsActive();
	if (hasLayout)
	{
		m_SettingLayout->Back();
	}
	TutorialManager* tutorial = FindTutorial();
	// Without a main menu there is no tutorial manager, which counts as no open tutorial.
	const bool hasTutorial = tutorial != nullptr && tutorial->TutorialIsActive;
	if (hasTutorial)
	{
		tutorial->CloseTutorialScreens();
	}
	return hasLayout || hasTutorial;
}

} // namespace NewMenus::MenuSettings
