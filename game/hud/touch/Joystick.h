/*
 * Splits the screen between a stick for movement and one for turning the view. Both share a base
 * that tracks one finger, while the derived classes decide where the stick lies and what the
 * finger's position means. Position and DeltaPosition are their outputs: the movement stick fills
 * the first and returns zero for the second, the view stick does the reverse.
 */
#pragma once

#include "engine/input/Input.h"
#include "engine/maths/Shapes.h"
#include "engine/tween/Tween.h"
#include "game/input/touch/TouchControls.h"
#include "game/settings/controls/ActionControlType.h"
#include "game/settings/controls/Controlls.h"

namespace engine
{
class Image;
class UiRect;
} // namespace engine

namespace Settings
{
class TouchControlDescriptor;
}

namespace InputSystem::TouchControls
{

// Virtual joystick: follows the finger that begins on its side of the screen, until it is lifted.
class Joystick : public JoyStickBase
{
public:
	void SetupJoystick() override;

	void HandleCreated() override;
	void HandleStarted() override { SetupJoystick(); }
	void HandleUpdate() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	// Called in HandleUpdate for the latched finger only; inDelta is its movement in pixels since
	// the last call or since latching.
	virtual void HandlePositionChange(int inFingerId, engine::TouchPhase inPhase, engine::Vector2 inPosition,
	                                  engine::Vector2 inDelta) = 0;
	// One of its directions, by which the input manager identifies it.
	virtual Settings::ActionControlType GetControllType() const = 0;
	// Overrides call this version first, since it claims the finger and stores the position from
	// which the next delta is measured.
	virtual void LatchFinger(const engine::Touch& inTouch);
	// Both overrides replace this without calling it, so they must set m_LastFingerId to -1
	// themselves, or no new finger could latch.
	virtual void ResetJoystick() { m_LastFingerId = -1; }
	// Sets m_TouchZone. Called in HandleCreated, before HandleStarted turns the zone into pixels.
	virtual void SetTouchScreens() = 0;
	virtual void ComputeTouchZone();
	virtual void HandleSpecialShooting(bool) {}

	engine::Rect m_TouchZone;           // fractions of the screen
	engine::Rect m_RecomputedTouchZone; // pixels
	// -1 while no finger is latched.
	int m_LastFingerId = -1;
	engine::Vector2 m_PreviousTouchPosition;
	bool m_3DTouchEnabled = false;

private:
	void OnShootingModeChanged(Settings::Controlls::ShootMode inMode);
	void Handle3DTouch(const engine::Touch& inTouch);

	// Last state passed to HandleSpecialShooting, so that only changes are passed on.
	bool m_Is3DTouchRunning = false;
};

// Virtual joystick for movement. Appears under the finger, unless the player prefers a fixed position.
class JoystickLeft final : public Joystick
{
public:
	void SetupJoystick() override;
	engine::Vector2 Position() const override { return m_Position; }
	engine::Vector2 DeltaPosition() const override { return {}; }
	bool IsDoingSpecialAction() const override { return false; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void HandlePositionChange(int inFingerId, engine::TouchPhase inPhase, engine::Vector2 inPosition,
	                          engine::Vector2 inDelta) override;
	Settings::ActionControlType GetControllType() const override { return Settings::ActionControlType::MoveForward; }
	void LatchFinger(const engine::Touch& inTouch) override;
	void ResetJoystick() override;
	void SetTouchScreens() override;
	void ComputeTouchZone() override;

private:
	// Repeats the whole setup, which also releases the finger.
	void TouchDescriptorOnChange(const Settings::TouchControlDescriptor&) { SetupJoystick(); }
	void FreePadOnValueChanged(bool inIsFree);
	void ComputeAndMoveJoystick(engine::Vector2 inPosition);
	void MoveWithJoystick(engine::Vector2 inKnob);
	void SetColor(const engine::Color& inColor, double inDuration);
	void EnableImages(bool inIsEnabled);

	engine::Ref<engine::UiRect> m_JoystickTransformBackground; // the ring
	engine::Ref<engine::UiRect> m_JoystickTransformForeground; // the knob
	engine::Ref<engine::Image> m_JoystickImageBackground;
	engine::Ref<engine::Image> m_JoystickImageForeground;

	engine::Vector2 m_JoystickImageHalfSize; // pixels
	bool m_IsFreePad = true;
	// Length at most 1; zero while no finger is latched.
	engine::Vector2 m_Position;
	// Screen position from which deflection is measured; zero until the first finger is latched.
	engine::Vector2 m_StartPosition;
	engine::Vector3 m_JoystickOriginalPosition;
	engine::Tween m_ColorTween;
	// Keeps ResetJoystick from starting a fade while the stick is disabled.
	bool m_IsEnabled = false;
	// Null until SetupJoystick has found it, then kept, so that the change listener is added once.
	Settings::TouchControlDescriptor* m_Descriptor = nullptr;
};

// Turns the view by any finger movement on its side of the screen. With automatic fire, a hard press or a double tap
// fires immediately.
class JoystickRight final : public Joystick
{
public:
	engine::Vector2 Position() const override { return {}; }
	engine::Vector2 DeltaPosition() const override { return m_DeltaPosition; }
	bool IsDoingSpecialAction() const override;

	static void Describe(engine::TypeDescription&) {}
	void HandleCreated() override;

protected:
	void HandlePositionChange(int inFingerId, engine::TouchPhase inPhase, engine::Vector2 inPosition,
	                          engine::Vector2 inDelta) override;
	Settings::ActionControlType GetControllType() const override { return Settings::ActionControlType::AimUp; }
	void LatchFinger(const engine::Touch& inTouch) override;
	void ResetJoystick() override;
	void SetTouchScreens() override;
	void HandleSpecialShooting(bool inWants) override;

private:
	static constexpr float SENSITIVITY_MULTIPLIER = 0.0005f;

	void ShootingEnabledOnValueChanged(bool inIsEnabled);
	double GetSpecialActionTimeStamp() const;

	engine::Vector2 m_DeltaPosition;
	// Read once in HandleCreated; scales horizontal movement only.
	float m_ScreenAspect = 1.0f;
	// Compared with the time of the next latch to detect a double tap.
	double m_LastLatchTimestamp = 0.0;
	double m_SpecialFireTimeStamp = 0.0; // fires until then
};

} // namespace InputSystem::TouchControls
