#pragma once

#include "game/defs/abilities/AbilityType.h"
#include "game/input/actions/InputManager.h"

namespace InputSystem
{

// The input manager of this game: what keys, sticks, gamepad and mouse make of moving and looking, the sprint by a far
// pushed stick, and the fire and aim actions of the look stick.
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
	// A finger on the screen counts as a click on many devices, so no action may be bound to a mouse button as a key.
	void RemoveMouseButtons();
	static void RemoveMouseButtons(engine::KeyCode& outKey);

	void HandleSprint(engine::Vector2 inStick);
	// Once a frame, by the first fire or aim action.
	void UpdateSpecialAction(bool inIsFire, bool inIsPressed);
	bool IsSniperShooting(double inNow);
	bool IsSniperAiming(double inNow);
	// How fast the gamepad's sticks turn the view, with the axes of that direction.
	static float LookRate(Settings::ActionControlType inDirection, float inSign);
	// Fine near the centre, fast at the rim.
	static float ApplyExponent(float inValue);

	double m_SprintTimeStamp = -1.0; // when the stick's sprint is due; below 0 while the stick isn't pushed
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
