#include "engine/window/SdlGamepads.h"

#include "engine/input/InputSource.h"
#include "engine/window/GamepadMapping.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace engine
{

namespace
{

// SDL's buttons in the order in which the game numbers them.
constexpr SDL_GameControllerButton BUTTONS[] = {SDL_CONTROLLER_BUTTON_A,
                                                SDL_CONTROLLER_BUTTON_B,
                                                SDL_CONTROLLER_BUTTON_X,
                                                SDL_CONTROLLER_BUTTON_Y,
                                                SDL_CONTROLLER_BUTTON_LEFTSHOULDER,
                                                SDL_CONTROLLER_BUTTON_RIGHTSHOULDER,
                                                SDL_CONTROLLER_BUTTON_BACK,
                                                SDL_CONTROLLER_BUTTON_START,
                                                SDL_CONTROLLER_BUTTON_LEFTSTICK,
                                                SDL_CONTROLLER_BUTTON_RIGHTSTICK};

} // namespace

SdlGamepads::~SdlGamepads()
{
	for (SDL_GameController* gamepad : m_Gamepads)
	{
		if (gamepad != nullptr)
		{
			SDL_GameControllerClose(gamepad);
		}
	}
}

void SdlGamepads::Rumble(float inStrength, double inSeconds)
{
	const auto strength = static_cast<Uint16>(std::clamp(inStrength, 0.0f, 1.0f) * 0xFFFF);
	for (SDL_GameController* gamepad : m_Gamepads)
	{
		if (gamepad != nullptr)
		{
			SDL_GameControllerRumble(gamepad, strength, strength, static_cast<Uint32>(inSeconds * 1000.0));
		}
	}
}

bool SdlGamepads::CanRumble() const
{
	return std::any_of(m_Gamepads.begin(), m_Gamepads.end(), [](SDL_GameController* inGamepad) {
		return inGamepad != nullptr && SDL_GameControllerHasRumble(inGamepad) == SDL_TRUE;
	});
}

int SdlGamepads::Find(SDL_JoystickID inId) const
{
	for (std::size_t i = 0; i < m_Gamepads.size(); ++i)
	{
		if (m_Gamepads[i] != nullptr && SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(m_Gamepads[i])) == inId)
		{
			return static_cast<int>(i) + 1;
		}
	}
	return 0;
}

void SdlGamepads::Handle(const SDL_Event& inEvent, InputFeed& outFeed)
{
	if (inEvent.type == SDL_CONTROLLERDEVICEADDED)
	{
		MendMapping(inEvent.cdevice.which);
		const auto free = std::find(m_Gamepads.begin(), m_Gamepads.end(), nullptr);
		if (free != m_Gamepads.end() && (*free = SDL_GameControllerOpen(inEvent.cdevice.which)) != nullptr)
		{
			TellOfGamepad(static_cast<int>(free - m_Gamepads.begin()) + 1, outFeed);
		}
		return;
	}
	const int gamepad = Find(inEvent.type == SDL_CONTROLLERDEVICEREMOVED ? inEvent.cdevice.which
	                         : inEvent.type == SDL_CONTROLLERAXISMOTION  ? inEvent.caxis.which
	                                                                     : inEvent.cbutton.which);
	if (gamepad == 0)
	{
		return;
	}
	if (inEvent.type == SDL_CONTROLLERDEVICEREMOVED)
	{
		RemoveGamepad(gamepad, outFeed);
	}
	else if (inEvent.type == SDL_CONTROLLERAXISMOTION)
	{
		if (gamepad == 1)
		{
			HandleStick(inEvent.caxis, outFeed);
		}
	}
	else
	{
		HandlePad(gamepad, static_cast<SDL_GameControllerButton>(inEvent.cbutton.button),
		          inEvent.cbutton.state == SDL_PRESSED, outFeed);
	}
}

void SdlGamepads::TellOfGamepad(int inGamepad, InputFeed& outFeed) const
{
	SDL_GameController* gamepad = m_Gamepads[static_cast<std::size_t>(inGamepad) - 1];
	const char* name = gamepad != nullptr ? SDL_GameControllerName(gamepad) : "";
	outFeed.SetGamepad(inGamepad, name != nullptr ? name : "Gamepad");
}

void SdlGamepads::RemoveGamepad(int inGamepad, InputFeed& outFeed)
{
	SDL_GameControllerClose(std::exchange(m_Gamepads[static_cast<std::size_t>(inGamepad) - 1], nullptr));
	TellOfGamepad(inGamepad, outFeed);
	if (inGamepad != 1)
	{
		return;
	}
	m_Triggers = {};
	m_Pad = {};
	// The first one alone has sticks, so the next takes its place.
	const auto next = std::find_if(m_Gamepads.begin(), m_Gamepads.end(), [](auto* inPad) { return inPad != nullptr; });
	if (next != m_Gamepads.end())
	{
		std::swap(m_Gamepads.front(), *next);
		TellOfGamepad(static_cast<int>(next - m_Gamepads.begin()) + 1, outFeed);
		TellOfGamepad(1, outFeed);
	}
}

void SdlGamepads::HandleStick(const SDL_ControllerAxisEvent& inEvent, InputFeed& outFeed)
{
	const float value = static_cast<float>(inEvent.value) / 32767.0f;
	switch (inEvent.axis)
	{
	case SDL_CONTROLLER_AXIS_LEFTX:
		outFeed.SetAxis("Joy1 Axis 1", value);
		break;
	case SDL_CONTROLLER_AXIS_LEFTY:
		outFeed.SetAxis("Joy1 Axis 2", value);
		break;
	case SDL_CONTROLLER_AXIS_RIGHTX:
		outFeed.SetAxis("Joy1 Axis 4", value);
		break;
	case SDL_CONTROLLER_AXIS_RIGHTY:
		outFeed.SetAxis("Joy1 Axis 5", value);
		break;
	default:
		m_Triggers[inEvent.axis == SDL_CONTROLLER_AXIS_TRIGGERLEFT ? 0 : 1] = value;
		outFeed.SetAxis("Joy1 Axis 3", m_Triggers[0] - m_Triggers[1]);
		outFeed.SetAxis("Joy1 Axis 9", m_Triggers[0]);
		outFeed.SetAxis("Joy1 Axis 10", m_Triggers[1]);
		break;
	}
}

void SdlGamepads::HandlePad(int inGamepad, SDL_GameControllerButton inButton, bool inIsDown, InputFeed& outFeed)
{
	for (std::size_t i = 0; i < std::size(BUTTONS); ++i)
	{
		if (BUTTONS[i] == inButton)
		{
			outFeed.SetKey(GamepadKey(inGamepad, static_cast<int>(i)), inIsDown);
			return;
		}
	}
	if (inGamepad == 1 && inButton >= SDL_CONTROLLER_BUTTON_DPAD_UP && inButton <= SDL_CONTROLLER_BUTTON_DPAD_RIGHT)
	{
		m_Pad[static_cast<std::size_t>(inButton - SDL_CONTROLLER_BUTTON_DPAD_UP)] = inIsDown ? 1 : 0;
		outFeed.SetAxis("Joy1 Axis 6", static_cast<float>(m_Pad[3] - m_Pad[2]));
		outFeed.SetAxis("Joy1 Axis 7", static_cast<float>(m_Pad[0] - m_Pad[1]));
	}
}

} // namespace engine
