/*
 * Polls for a gamepad while enabled and switches the touch buttons and touch joysticks through
 * fades.
 */
#pragma once

#include "game/hud/status/HUDBase.h"

namespace engine
{
class CanvasGroup;
}

namespace HUD
{

// Hides the touch controls while a gamepad is in use.
class HideTouchButtons final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override {}

private:
	engine::Task PollGamepad(int inId);
	void CheckTouchOrJoystickHUD();
	void JoystickDisconnected();
	engine::Task FadeTouchButtons(bool inToggle);

	engine::Ref<engine::CanvasGroup> m_MobileButtonsCanvasGroup;
	engine::Ref<engine::SceneObject> m_MobileButtons;
	engine::Ref<engine::SceneObject> m_JoysticksTouchScreen;
	// Raised on enabling and on disabling. A polling task carries the value it was started with
	// and ends once the two differ.
	int m_TaskID = 0;
};

} // namespace HUD
