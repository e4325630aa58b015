/*
 * Replaces SDL's mapping for gamepads whose right stick is on ABS_Z and ABS_RZ. CorrectMapping
 * gets SDL's own mapping and opens the input device, FindMapping compares the two, and a new
 * mapping is registered only if SDL took the stick's axis for the left trigger.
 */
#include "engine/window/GamepadMapping.h"

#include <fcntl.h>
#include <linux/input.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <array>
#include <cstdint>
#include <memory>
#include <string>

namespace engine
{

namespace
{

// A button or an axis: its SDL name and its Linux input code.
struct Part
{
	const char* Name;
	int Code;
};
constexpr Part BUTTONS[] = {{"a", BTN_SOUTH},          {"b", BTN_EAST},           {"x", BTN_NORTH},
                            {"y", BTN_WEST},           {"leftshoulder", BTN_TL},  {"rightshoulder", BTN_TR},
                            {"back", BTN_SELECT},      {"start", BTN_START},      {"guide", BTN_MODE},
                            {"leftstick", BTN_THUMBL}, {"rightstick", BTN_THUMBR}};
constexpr Part STICKS[] = {{"leftx", ABS_X}, {"lefty", ABS_Y}, {"rightx", ABS_Z}, {"righty", ABS_RZ}};
constexpr Part PEDALS[] = {{"lefttrigger", ABS_BRAKE}, {"righttrigger", ABS_GAS}};
constexpr Part TRIGGERS[] = {{"lefttrigger", BTN_TL2}, {"righttrigger", BTN_TR2}};

// The buttons or axes that a gamepad has, from the Linux input device. SDL only provides their number.
class Parts
{
public:
	Parts(int inFile, unsigned inType, char inLetter, int inFirst) : m_Letter(inLetter), m_First(inFirst)
	{
		// If this fails, the bits stay zero and the device seems to have no parts.
		ioctl(inFile, EVIOCGBIT(inType, sizeof m_Bits), m_Bits.data());
	}

	// One bit per code, eight to a byte: code 9 is bit 1 of byte 1.
	bool Has(int inCode) const { return (m_Bits[static_cast<std::size_t>(inCode) / 8] >> (inCode % 8) & 1) != 0; }

	// SDL numbers the existing parts in the order of their codes. With the axes 0, 1, 2 and 5,
	// ABS_RZ, which is 5, gets number 3.
	int NumberOf(int inCode) const
	{
		int number = 0;
		for (int code = m_First; code < inCode; ++code)
		{
			number += Has(code) ? 1 : 0;
		}
		return number;
	}

	// Returns a part of an SDL mapping: "leftx:a0,lefty:a1,"
	template <std::size_t Count>
	std::string Map(const Part (&inParts)[Count]) const
	{
		std::string mapping;
		for (const Part& part : inParts)
		{
			mapping += Has(part.Code)
			               ? std::string(part.Name) + ':' + m_Letter + std::to_string(NumberOf(part.Code)) + ','
			               : std::string();
		}
		return mapping;
	}

private:
	std::array<std::uint8_t, KEY_CNT / 8> m_Bits{};
	char m_Letter;
	int m_First;
};

// Returns an empty string if SDL's own mapping is right.
std::string FindMapping(const std::string& inOwn, int inFile)
{
	const Parts buttons(inFile, EV_KEY, 'b', BTN_JOYSTICK);
	const Parts axes(inFile, EV_ABS, 'a', ABS_X);
	const bool hasPedals = axes.Has(ABS_GAS) && axes.Has(ABS_BRAKE);
	const bool hasTriggers = hasPedals || (buttons.Has(BTN_TL2) && buttons.Has(BTN_TR2));
	const bool hasStick = axes.Has(ABS_Z) && axes.Has(ABS_RZ) && !axes.Has(ABS_RX) && hasTriggers;
	// With ABS_X and ABS_Y present, ABS_Z is number 2 and this looks for "lefttrigger:a2,". The
	// comma keeps it from matching a20.
	if (!hasStick || inOwn.find("lefttrigger:a" + std::to_string(axes.NumberOf(ABS_Z)) + ',') == std::string::npos)
	{
		return {};
	}
	return buttons.Map(BUTTONS) + axes.Map(STICKS) + (hasPedals ? axes.Map(PEDALS) : buttons.Map(TRIGGERS)) +
	       "dpup:h0.1,dpright:h0.2,dpdown:h0.4,dpleft:h0.8,";
}

} // namespace

std::string GamepadId(SDL_JoystickGUID inId)
{
	// 32 hexadecimal digits and the terminating zero.
	std::array<char, 33> text{};
	SDL_JoystickGetGUIDString(inId, text.data(), text.size());
	return text.data();
}

void CorrectMapping(int inDevice)
{
	// SDL leaves this string to the caller to free, but keeps the path below.
	const std::unique_ptr<char, decltype(&SDL_free)> own(SDL_GameControllerMappingForDeviceIndex(inDevice), &SDL_free);
	const char* path = SDL_GameControllerPathForIndex(inDevice);
	// A missing mapping or path gives -1, which ends in the same return as a failed open.
	const int file = own != nullptr && path != nullptr ? open(path, O_RDONLY | O_CLOEXEC) : -1;
	if (file < 0)
	{
		return;
	}
	const std::string mapping = FindMapping(own.get(), file);
	close(file);
	if (!mapping.empty())
	{
		// A mapping consists of the GUID, a name and the parts. SDL replaces the mapping that it
		// has for the same GUID.
		SDL_GameControllerAddMapping((GamepadId(SDL_JoystickGetDeviceGUID(inDevice)) + ",*," + mapping).c_str());
	}
}

} // namespace engine
