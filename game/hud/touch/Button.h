#pragma once

#include "engine/input/Input.h"
#include "engine/maths/Shapes.h"
#include "game/input/touch/TouchControls.h"
#include "game/settings/controls/ActionControlType.h"
#include "game/settings/controls/Controlls.h"

namespace engine
{
class UiRect;
}

namespace Settings
{
class TouchControlDescriptor;
}

namespace InputSystem::TouchControls
{

// A button on the screen that presses an action: as long as the finger stays down that has begun on it, wherever that
// goes. It stands where the player's layout says. Enabling and disabling show and hide it; kinds that decide that by
// themselves call these steps while they stay enabled.
class Button : public ButtonBase
{
public:
	Settings::ActionControlType Action() const { return m_ActionControlType; }

	void SetupTouchZone() override;
	bool IsPressed() const override { return m_IsPressed; }
	// Looks at the fingers. The button manager calls it once a frame.
	virtual void UpdateInternal();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override { SetupButton(); }
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

protected:
	virtual void Handle3DTouch(const engine::Touch&) {}
	virtual void ResetButton(const engine::Touch&) { ResetButton(); }
	virtual void ResetButton();
	virtual void LatchFinger(const engine::Touch& inTouch);

	engine::Ref<engine::UiRect> m_Button;
	Settings::ActionControlType m_ActionControlType{};
	int m_LastFingerId = -1;
	bool m_IsPressed = false;
	bool m_3DTouchEnabled = false;

private:
	bool HasLostFinger() const;
	void SetupButton();
	// Before it has its place, it would stand in the middle of the screen.
	void ShowPicture(bool inIsShown);
	void TouchDescriptorOnChange(const Settings::TouchControlDescriptor&) { SetupButton(); }
	void OnShootModeValueChanged(Settings::Controlls::ShootMode inMode);

	engine::Ref<engine::SceneObject> m_ButtonSceneObject; // what is seen of it
	engine::Rect m_RecomputedTouchZone;                   // pixels
	Settings::TouchControlDescriptor* m_Descriptor = nullptr;
	bool m_IsShown = false;
	bool m_IsPlaced = false;
};

} // namespace InputSystem::TouchControls
