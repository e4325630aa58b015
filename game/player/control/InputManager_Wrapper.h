#pragma once

#include "game/defs/abilities/AbilityType.h"
#include "game/input/actions/InputManager.h"

namespace InputSystem
{

// This game's input manager: turns keys, touch sticks, gamepad and mouse into movement and look axes, sprints while the
// movement stick is pushed far, and lets the look stick fire and aim.
class InputManager_Wrapper final : public InputManager
{
public:
	static void Describe(engine::TypeDescription& outType) { InputManager::Describe(outType); }
	void HandleCreated() override;
	void HandleEnabled() override;

	static bool HasAbility(AbilityType) { return true; }

protected:
	void ResetValues() override;
	void HandleMovement() override;
	void HandleLooking() override;
	bool HandleJoystickSpecialAction(const ButtonHolder& inButton, bool inIsPressed) override;
	void ResetJoystickSpecialAction() override;

private:
	// Many devices report a touch as a mouse click, so no action may be bound to a mouse button as a key.
	void RemoveMouseButtons();
	static void RemoveMouseButtons(engine::KeyCode& outKey);

	void HandleSprint(engine::Vector2 inStick);
	// Called once per frame, by the first fire or aim action.
	void UpdateSpecialAction(bool inIsFire, bool inIsPressed);
	bool IsSniperShooting(double inNow);
	bool IsSniperAiming(double inNow);
	// Turn rate of the view from a gamepad axis. 0 for the mouse.
	static float LookRate(const std::string& inAxis);
	// Response curve: fine near the centre, fast at the rim.
	static float ApplyExponent(float inValue);

	double m_SprintTimeStamp = -1.0; // when the stick's sprint began; otherwise negative
	ButtonHolder* m_SprintButtton = nullptr;

	bool m_IsDoingSpecialAction = false;
	bool m_WasDoingSpecialAction = false;
	bool m_WasLastFrameSpecialAction = false;
	bool m_FirstFireOrAimButton = false;
	double m_ForceAimTimeStampStart = -1.0;
	double m_ForceAimTimeStampEnd = -1.0;
	double m_ForceFireTimeStamp = -1.0;
};

} // namespace InputSystem
