#pragma once

#include "engine/core/Subscriptions.h"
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

// Touch button that presses an action: from a touch that begins on it until that finger is lifted, wherever it moves.
// Its position comes from the player's layout. HandleEnabled and HandleDisabled show and hide the button. Derived
// classes that decide this themselves call them while they stay enabled.
class Button : public ButtonBase
{
public:
	Settings::ActionControlType Action() const { return m_ActionControlType; }

	void SetupTouchZone() override;
	bool IsPressed() const override { return m_IsPressed; }
	// Processes the touches. The button manager calls it once a frame.
	virtual void UpdateInternal();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override { SetupButton(); }
	void HandleEnabled() override;
	void HandleDisabled() override;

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
	// Not before the button is placed, because it would appear in the middle of the screen.
	void ShowPicture(bool inIsShown);
	void TouchDescriptorOnChange(const Settings::TouchControlDescriptor&) { SetupButton(); }
	void OnShootModeValueChanged(Settings::Controlls::ShootMode inMode);

	engine::Ref<engine::SceneObject> m_ButtonSceneObject; // visible part of the button
	engine::Rect m_RecomputedTouchZone;                   // pixels
	Settings::TouchControlDescriptor* m_Descriptor = nullptr;
	engine::Subscriptions m_ShootModeSubscription;
	bool m_IsShown = false;
	bool m_IsPlaced = false;
};

} // namespace InputSystem::TouchControls
