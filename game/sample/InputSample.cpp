/*
 * Feeds scripted input to the game and checks which actions come out. HandleStarted subscribes to
 * the buttons and axes, makes the script the input source and starts Play, which runs one device
 * after the other. The button handler collects actions in m_Pressed, and Play compares that set
 * with the one expected of the device. The axis handlers only log, so they have no influence on
 * the exit status.
 */
#include "game/sample/InputSample.h"

#include "game/input/actions/InputManager.h"
#include "game/settings/controls/Controlls.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/frame/Frame.h"

#include <cstdio>

using engine::KeyCode;
using Action = Settings::ActionControlType;

namespace
{

const engine::Registration<InputSample> INPUT_SAMPLE_REGISTRATION("InputSample");

// One line for each value that can be told apart from the last one.
void LogAxes(const char* inFormat, const InputSystem::InputDefs::DoubleAxisInfo& inAxes, std::string& outLast)
{
	// Comparing the finished text instead of the numbers makes the format set the precision: with
	// %.1f, 0.52 and 0.54 both give 0.5 and are logged once.
	char text[80];
	std::snprintf(text, sizeof(text), inFormat, static_cast<double>(inAxes.m_AxisHorizontal.m_ActualValue),
	              static_cast<double>(inAxes.m_AxisVertical.m_ActualValue));
	if (outLast != text)
	{
		outLast = text;
		engine::Log::Information(text);
	}
}

} // namespace

void InputSample::HandleStarted()
{
	InputSystem::InputManager& manager = *InputSystem::InputManager::Instance();
	for (const Settings::GameControlDescriptor& control : Settings::Controlls::GameControls)
	{
		// Collects the action on a press as well as on a release; being a set, m_Pressed holds it
		// once. The type is captured by value because the handler outlives this loop.
		manager.RegisterButtonStateChanged(
		    control.Type(), [this, type = control.Type()](const InputSystem::InputDefs::ButtonStateInfo& inState) {
			    const bool isPressed = inState.m_Phase == engine::TouchPhase::Began;
			    engine::Log::Information(std::string(engine::EnumName(type)) + (isPressed ? " pressed" : " released"));
			    m_Pressed.insert(type);
		    });
	}
	manager.MoveFBLR_DoubleAxisChanged.Add(this, &InputSample::HandleMove);
	manager.LookUDLR_DoubleAxisChanged.Add(this, &InputSample::HandleLook);
	// The handlers are in place before the script becomes the source and before Play fills it, so
	// they get its first input too.
	engine::Input::SetSource(&m_Script);
	StartTask(Play());
}

engine::Task InputSample::Play()
{
	const struct
	{
		const char* Name;
		void (InputSample::*Play)();
		std::set<Action> Actions;
	} devices[] = {
	    {"keyboard",
	     &InputSample::PlayKeyboard,
	     {Action::MoveForward, Action::MoveRight, Action::Sprint, Action::Jump, Action::Reload, Action::Explosion,
	      Action::UseInteraction}},
	    {"mouse",
	     &InputSample::PlayMouse,
	     {Action::AimUp, Action::AimRight, Action::Fire, Action::Fire2, Action::Aim, Action::SwitchWeaponNext}},
	    {"gamepad",
	     &InputSample::PlayGamepad,
	     {Action::MoveForward, Action::AimRight, Action::Fire, Action::Fire2, Action::Jump, Action::Reload}},
	};
	for (const auto& device : devices)
	{
		engine::Log::Information(std::string("The player takes the ") + device.Name);
		// Each device starts with an empty set, so an action left over from the previous one
		// cannot hide a missing one.
		m_Pressed.clear();
		(this->*device.Play)();
		engine::Until isPlayed([this] { return m_Script.IsFinished(); });
		co_await isPlayed;
		// Leaves a moment for the last input to reach the handlers before the sets are compared.
		co_await engine::Seconds(0.2);
		// The sets must be equal, so an unexpected action fails the run just as a missing one
		// does. The first failure ends it with status 1, and the remaining devices are not played.
		if (m_Pressed != device.Actions)
		{
			engine::Log::Error(std::string("The ") + device.Name + " did not do what it should");
			engine::Application::Quit(1);
			co_return;
		}
	}
	engine::Application::Quit();
}

void InputSample::PlayKeyboard()
{
	m_Script.Press(KeyCode::W, 1.0)
	    .Press(KeyCode::LeftShift, 0.8)
	    .Wait(0.3)
	    .Press(KeyCode::D, 0.4)
	    .Press(KeyCode::Space);
	m_Script.Wait(0.5).Press(KeyCode::R).Wait(0.2).Press(KeyCode::G).Wait(0.2).Press(KeyCode::E, 0.5);
}

void InputSample::PlayMouse()
{
	// Four inputs, the movement, two buttons and the wheel, have to yield the six actions listed
	// in Play, so one input can stand for several actions.
	m_Script.MoveMouse({600.0f, -150.0f}, 0.5).Wait(0.3).Press(KeyCode::MouseLeft, 0.4);
	m_Script.Wait(0.5).Press(KeyCode::MouseRight, 0.3).Wait(0.4).TurnWheel(1.0f);
}

void InputSample::PlayGamepad()
{
	m_Script.PlugGamepad(1, "Scripted gamepad").MoveAxis("Joy1 Axis 2", -0.8f, 0.6);
	m_Script.Wait(0.3).MoveAxis("Joy1 Axis 4", 1.0f, 0.4).MoveAxis("Joy1 Axis 10", 1.0f, 0.3);
	m_Script.Wait(0.4).Press(engine::GamepadKey(1, 0)).Wait(0.1).Press(engine::GamepadKey(1, 2));
}

void InputSample::HandleMove(const InputSystem::InputDefs::DoubleAxisInfo& inMove)
{
	LogAxes("moves: right %.1f, forward %.1f", inMove, m_LastMove);
}

void InputSample::HandleLook(const InputSystem::InputDefs::DoubleAxisInfo& inLook)
{
	LogAxes("turns: right %.2f, up %.2f", inLook, m_LastLook);
}
