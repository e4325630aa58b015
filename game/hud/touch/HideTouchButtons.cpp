/*
 * Checks for a gamepad periodically and fades the touch buttons out or in to match. Each check
 * records the connection state in the settings and starts a fade only if the active state of the
 * buttons does not match yet. A running number ties the polling task to the period in which the
 * component is enabled.
 */
#include "game/hud/touch/HideTouchButtons.h"

#include "engine/core/Fields.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "game/settings/controls/Controlls.h"

using Settings::Controlls;

namespace
{

const engine::Registration<HUD::HideTouchButtons> HIDE_TOUCH_BUTTONS_REGISTRATION("HideTouchButtons");

constexpr double FIRST_GAMEPAD_CHECK = 1.0;
constexpr double SECONDS_BETWEEN_GAMEPAD_CHECKS = 2.0;
constexpr float FADE_STEP = 0.08f;
constexpr double SECONDS_PER_FADE_STEP = 0.05;

} // namespace

namespace HUD
{

void HideTouchButtons::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MobileButtonsCanvasGroup", &HideTouchButtons::m_MobileButtonsCanvasGroup);
	outType.Field("m_MobileButtons", &HideTouchButtons::m_MobileButtons);
	outType.Field("m_JoysticksTouchScreen", &HideTouchButtons::m_JoysticksTouchScreen);
}

void HideTouchButtons::HandleEnabled()
{
	HUDBase::HandleEnabled();
	StartTask(PollGamepad(++m_TaskID));
}

void HideTouchButtons::HandleDisabled()
{
	HUDBase::HandleDisabled();
	// Makes the running poll outdated. If enabling gave it number 1, this sets 2 and the next
	// enabling 3, so the old task ends at its next wake-up and two never poll side by side.
	++m_TaskID;
}

engine::Task HideTouchButtons::PollGamepad(int inId)
{
	co_await engine::Seconds(FIRST_GAMEPAD_CHECK);
	while (inId == m_TaskID)
	{
		CheckTouchOrJoystickHUD();
		co_await engine::Seconds(SECONDS_BETWEEN_GAMEPAD_CHECKS);
	}
}

void HideTouchButtons::CheckTouchOrJoystickHUD()
{
	if (engine::Input::GamepadNames().empty())
	{
		return;
	}
	// A gamepad is present but not in use, so the touch controls come back.
	if (!Controlls::UsesGamepad())
	{
		JoystickDisconnected();
		return;
	}
	Controlls::m_GamepadConnected.SetValue(true);
	if (m_MobileButtons->IsActive())
	{
		StartTask(FadeTouchButtons(false));
	}
}

void HideTouchButtons::JoystickDisconnected()
{
	Controlls::m_GamepadConnected.SetValue(false);
	if (!m_MobileButtons->IsActive())
	{
		StartTask(FadeTouchButtons(true));
	}
}

// The touch joysticks vanish before the buttons fade out and return only after they have fully
// faded in. The buttons stay active during both fades.
engine::Task HideTouchButtons::FadeTouchButtons(bool inToggle)
{
	(inToggle ? m_MobileButtons : m_JoysticksTouchScreen)->SetActive(inToggle);
	// A full fade takes 13 steps of 0.08, about 0.65 seconds. That is shorter than the 2 seconds
	// between checks, so a fade out has deactivated the buttons before the next check looks at
	// them.
	while (inToggle ? m_MobileButtonsCanvasGroup->Alpha() < 1.0f : m_MobileButtonsCanvasGroup->Alpha() > 0.0f)
	{
		m_MobileButtonsCanvasGroup->SetAlpha(m_MobileButtonsCanvasGroup->Alpha() + (inToggle ? FADE_STEP : -FADE_STEP));
		co_await engine::Seconds(SECONDS_PER_FADE_STEP);
	}
	(inToggle ? m_JoysticksTouchScreen : m_MobileButtons)->SetActive(inToggle);
}

} // namespace HUD
