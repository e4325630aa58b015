#include "engine/window/SdlGamepads.h"

#include "engine/core/Log.h"
#include "engine/input/InputSource.h"
#include "engine/window/GamepadMapping.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace engine
{

namespace
{

// SDL's buttons in the order of the game's button numbers.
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

// Only the player's gamepad: another one may lie on the table, where it would only make a noise.
void SdlGamepads::Rumble(float inStrength, double inSeconds)
{
	if (m_Gamepads.front() != nullptr)
	{
		const auto strength = static_cast<Uint16>(std::clamp(inStrength, 0.0f, 1.0f) * 0xFFFF);
		SDL_GameControllerRumble(m_Gamepads.front(), strength, strength, static_cast<Uint32>(inSeconds * 1000.0));
	}
}

bool SdlGamepads::CanRumble() const
{
	return m_Gamepads.front() != nullptr && SDL_GameControllerHasRumble(m_Gamepads.front()) == SDL_TRUE;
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
	switch (inEvent.type)
	{
	case SDL_JOYDEVICEADDED:
		ReportUnknown(inEvent.jdevice.which);
		break;
	case SDL_CONTROLLERDEVICEADDED:
		AddGamepad(inEvent.cdevice.which, outFeed);
		break;
	case SDL_CONTROLLERDEVICEREMOVED:
		RemoveGamepad(Find(inEvent.cdevice.which), outFeed);
		break;
	case SDL_CONTROLLERAXISMOTION:
		if (Find(inEvent.caxis.which) == 1)
		{
			ReportAxis(inEvent.caxis.axis, inEvent.caxis.value, outFeed);
		}
		break;
	case SDL_CONTROLLERBUTTONDOWN:
	case SDL_CONTROLLERBUTTONUP:
		HandleButton(inEvent.cbutton, outFeed);
		break;
	default:
		break;
	}
}

// Logs devices that SDL cannot use as gamepads. These include steering wheels and mice with many buttons.
void SdlGamepads::ReportUnknown(int inDevice)
{
	SDL_JoystickGUID id = SDL_JoystickGetDeviceGUID(inDevice);
	id.data[2] = id.data[3] = 0; // checksum of the name; mappings have 0
	const std::string text = GamepadId(id);
	if (SDL_IsGameController(inDevice) == SDL_FALSE && m_Unknown.insert(text).second)
	{
		const char* name = SDL_JoystickNameForIndex(inDevice);
		Log::Information("'{}' is ignored, since SDL doesn't know its buttons. If it is a gamepad, "
		                 "SDL_GAMECONTROLLERCONFIG can name them, after the ID {}",
		                 name != nullptr ? name : "", text);
	}
}

void SdlGamepads::AddGamepad(int inDevice, InputFeed& outFeed)
{
	CorrectMapping(inDevice);
	const auto free = std::find(m_Gamepads.begin(), m_Gamepads.end(), nullptr);
	if (free != m_Gamepads.end() && (*free = SDL_GameControllerOpen(inDevice)) != nullptr)
	{
		ReportGamepad(static_cast<int>(free - m_Gamepads.begin()) + 1, outFeed);
	}
}

void SdlGamepads::RemoveGamepad(int inGamepad, InputFeed& outFeed)
{
	if (inGamepad == 0)
	{
		return;
	}
	SDL_GameControllerClose(std::exchange(m_Gamepads[static_cast<std::size_t>(inGamepad) - 1], nullptr));
	ReportGamepad(inGamepad, outFeed);
	if (inGamepad != 1)
	{
		return;
	}
	m_Triggers = {};
	m_Pad = {};
	const auto next = std::find_if(m_Gamepads.begin(), m_Gamepads.end(), [](auto* inPad) { return inPad != nullptr; });
	if (next != m_Gamepads.end())
	{
		MakeFirst(static_cast<int>(next - m_Gamepads.begin()) + 1, outFeed);
	}
}

void SdlGamepads::MakeFirst(int inGamepad, InputFeed& outFeed)
{
	for (std::size_t i = 0; i < std::size(BUTTONS); ++i)
	{
		outFeed.SetKey(GamepadKey(1, static_cast<int>(i)), false); // the release event of a held button won't arrive
	}
	std::swap(m_Gamepads.front(), m_Gamepads[static_cast<std::size_t>(inGamepad) - 1]);
	ReportGamepad(inGamepad, outFeed);
	ReportGamepad(1, outFeed);
	// Some triggers count as half pulled until they are first touched, so only their next event counts.
	m_Triggers = {};
	ReportAxis(SDL_CONTROLLER_AXIS_TRIGGERLEFT, 0, outFeed);
	// Its sticks may have been held for a while.
	for (const auto axis :
	     {SDL_CONTROLLER_AXIS_LEFTX, SDL_CONTROLLER_AXIS_LEFTY, SDL_CONTROLLER_AXIS_RIGHTX, SDL_CONTROLLER_AXIS_RIGHTY})
	{
		ReportAxis(axis, SDL_GameControllerGetAxis(m_Gamepads.front(), axis), outFeed);
	}
	for (int button = SDL_CONTROLLER_BUTTON_DPAD_UP; button <= SDL_CONTROLLER_BUTTON_DPAD_RIGHT; ++button)
	{
		ReportButton(button, IsHeld(button), outFeed);
	}
}

bool SdlGamepads::IsHeld(int inButton) const
{
	return SDL_GameControllerGetButton(m_Gamepads.front(), static_cast<SDL_GameControllerButton>(inButton)) != 0;
}

void SdlGamepads::HandleButton(const SDL_ControllerButtonEvent& inEvent, InputFeed& outFeed)
{
	const bool isDown = inEvent.state == SDL_PRESSED;
	const int gamepad = Find(inEvent.which);
	// Some programs duplicate a gamepad, so that each press would count twice.
	if (gamepad > 1 && isDown && !IsHeld(inEvent.button))
	{
		MakeFirst(gamepad, outFeed);
	}
	if (Find(inEvent.which) == 1)
	{
		ReportButton(inEvent.button, isDown, outFeed);
	}
}

void SdlGamepads::ReportGamepad(int inGamepad, InputFeed& outFeed) const
{
	SDL_GameController* gamepad = m_Gamepads[static_cast<std::size_t>(inGamepad) - 1];
	const char* name = gamepad != nullptr ? SDL_GameControllerName(gamepad) : "";
	outFeed.SetGamepad(inGamepad, name != nullptr ? name : "Gamepad");
}

void SdlGamepads::ReportAxis(int inAxis, int inValue, InputFeed& outFeed)
{
	const float value = static_cast<float>(inValue) / 32767.0f;
	switch (inAxis)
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
		m_Triggers[inAxis == SDL_CONTROLLER_AXIS_TRIGGERLEFT ? 0 : 1] = value;
		outFeed.SetAxis("Joy1 Axis 3", m_Triggers[0] - m_Triggers[1]);
		outFeed.SetAxis("Joy1 Axis 9", m_Triggers[0]);
		outFeed.SetAxis("Joy1 Axis 10", m_Triggers[1]);
		break;
	}
}

void SdlGamepads::ReportButton(int inButton, bool inIsDown, InputFeed& outFeed)
{
	for (std::size_t i = 0; i < std::size(BUTTONS); ++i)
	{
		if (BUTTONS[i] == inButton)
		{
			outFeed.SetKey(GamepadKey(1, static_cast<int>(i)), inIsDown);
			return;
		}
	}
	if (inButton >= SDL_CONTROLLER_BUTTON_DPAD_UP && inButton <= SDL_CONTROLLER_BUTTON_DPAD_RIGHT)
	{
		m_Pad[static_cast<std::size_t>(inButton - SDL_CONTROLLER_BUTTON_DPAD_UP)] = inIsDown ? 1 : 0;
		outFeed.SetAxis("Joy1 Axis 6", static_cast<float>(m_Pad[3] - m_Pad[2]));
		outFeed.SetAxis("Joy1 Axis 7", static_cast<float>(m_Pad[0] - m_Pad[1]));
	}
}

} // namespace engine
