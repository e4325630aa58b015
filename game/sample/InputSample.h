#pragma once

#include "game/input/actions/InputDefs.h"
#include "game/settings/controls/ActionControlType.h"

#include "engine/core/Component.h"
#include "engine/input/ScriptedInput.h"

#include <set>

// Plays a keyboard, a mouse and a gamepad from a script and logs what the match makes of them. Ends the program, with
// status 0 when every press has become its action.
class InputSample final : public engine::Component
{
public:
	void HandleStarted() override;

private:
	engine::Task Play();
	void PlayKeyboard();
	void PlayMouse();
	void PlayGamepad();

	void HandleMove(const InputSystem::InputDefs::DoubleAxisInfo& inMove);
	void HandleLook(const InputSystem::InputDefs::DoubleAxisInfo& inLook);

	engine::ScriptedInput m_Script;
	std::set<Settings::ActionControlType> m_Pressed;
	std::string m_LastMove;
	std::string m_LastLook;
};
