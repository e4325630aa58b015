/*
 * Checks what the game reports for gamepads, from two sides. GamepadModelTest creates a
 * KernelGamepad for each entry of MODELS, sends kernel codes and expects the same button and axis
 * numbers for every model. SdlGamepadsTest mostly attaches virtual joysticks of SDL, to plug,
 * unplug and switch gamepads. Both compare the text of Pushed(), which first lets Input take a
 * step and then lists everything that is held, so an unexpected extra button or axis fails a test
 * too.
 */
#include "tests/engine/window/KernelGamepad.h"
#include "tests/engine/window/UnseenWindowTest.h"
#include "tests/support/LogLines.h"

#include <fmt/core.h>

#include <optional>

namespace engine
{

namespace
{

struct GamepadModel
{
	const char* Name;
	input_id Id;
	GamepadLayout Layout;
};
// GoogleTest finds this by name and namespace. The ids tell the two Xbox entries of equal name
// apart: 045e:0b13 and 045e:0b20.
void PrintTo(const GamepadModel& inModel, std::ostream* outText)
{
	*outText << fmt::format("{} {:04x}:{:04x}", inModel.Name, inModel.Id.vendor, inModel.Id.product);
}

// Button codes of the Linux kernel's drivers.
constexpr std::array<int, 10> XBOX_BUTTONS{BTN_SOUTH, BTN_EAST,   BTN_NORTH, BTN_WEST,   BTN_TL,
                                           BTN_TR,    BTN_SELECT, BTN_START, BTN_THUMBL, BTN_THUMBR};
// The index is the button number that the game must report. Button 2 is BTN_WEST here, but
// BTN_NORTH in XBOX_BUTTONS.
constexpr std::array<int, 10> PLAYSTATION_BUTTONS{BTN_SOUTH, BTN_EAST,   BTN_WEST,  BTN_NORTH,  BTN_TL,
                                                  BTN_TR,    BTN_SELECT, BTN_START, BTN_THUMBL, BTN_THUMBR};
constexpr std::array<int, 10> NINTENDO_BUTTONS{BTN_EAST, BTN_SOUTH,  BTN_NORTH, BTN_WEST,   BTN_TL,
                                               BTN_TR,   BTN_SELECT, BTN_START, BTN_THUMBL, BTN_THUMBR};
constexpr std::array<int, 4> STICKS{ABS_X, ABS_Y, ABS_RX, ABS_RY};
// The right stick uses ABS_Z and ABS_RZ, which are the triggers in XBOX_BY_CABLE.
constexpr std::array<int, 4> BLUETOOTH_STICKS{ABS_X, ABS_Y, ABS_Z, ABS_RZ};
// The test doesn't press these, but SDL numbers the existing codes in ascending order, so they
// shift others: with BTN_C present, BTN_NORTH is number 3 instead of 2.
const std::vector<int> BLUETOOTH_OTHERS{BTN_C, BTN_Z, BTN_TL2, BTN_TR2, BTN_MODE};

// Must stand above MODELS, which copies it, because such objects are initialised in the order of
// their definitions.
const GamepadLayout XBOX_BY_CABLE{XBOX_BUTTONS, {BTN_MODE}, STICKS, {-32768, 32767}, {ABS_Z, ABS_RZ}, 255};
const GamepadLayout XBOX_BY_BLUETOOTH{XBOX_BUTTONS, BLUETOOTH_OTHERS,     BLUETOOTH_STICKS,
                                      {0, 65535},   {ABS_BRAKE, ABS_GAS}, 1023};

// Common gamepads, one of each kind.
const GamepadModel MODELS[] = {
    {"Microsoft X-Box 360 pad", {BUS_USB, 0x45e, 0x28e, 0x114}, XBOX_BY_CABLE},
    {"8BitDo Ultimate Wireless / Pro 2 Wired Controller", {BUS_USB, 0x2dc8, 0x3106, 0x114}, XBOX_BY_CABLE},
    {"Sony Interactive Entertainment DualSense Wireless Controller",
     {BUS_USB, 0x54c, 0xce6, 0x8111},
     {PLAYSTATION_BUTTONS, {BTN_TL2, BTN_TR2, BTN_MODE}, STICKS, {0, 255}, {ABS_Z, ABS_RZ}, 255}},
    {"Nintendo Switch Pro Controller",
     {BUS_USB, 0x57e, 0x2009, 0x8111},
     {NINTENDO_BUTTONS, {BTN_Z, BTN_MODE}, STICKS, {-32767, 32767}, {BTN_TL2, BTN_TR2}}},
    // Xbox Series and Xbox One S
    {"Xbox Wireless Controller", {BUS_BLUETOOTH, 0x45e, 0xb13, 0x517}, XBOX_BY_BLUETOOTH},
    {"Xbox Wireless Controller", {BUS_BLUETOOTH, 0x45e, 0xb20, 0x517}, XBOX_BY_BLUETOOTH},
    {"8BitDo Ultimate 2C Wireless",
     {BUS_BLUETOOTH, 0x2dc8, 0x301b, 0x1},
     {XBOX_BUTTONS, BLUETOOTH_OTHERS, BLUETOOTH_STICKS, {0, 255}, {ABS_BRAKE, ABS_GAS}, 255}},
    {"Gamepad without a brand",
     {BUS_BLUETOOTH, 0x1949, 0x7777, 0x100},
     {XBOX_BUTTONS, {BTN_C, BTN_Z}, BLUETOOTH_STICKS, {0, 255}, {BTN_TL2, BTN_TR2}}},
};

// Returns all held buttons and deflected axes as the game sees them: "button 2 axis 4 +1.0 ".
std::string Pushed()
{
	Input::Step();
	std::string pushed;
	for (int button = 0; button < GAMEPAD_BUTTONS; ++button)
	{
		pushed += Input::IsHeld(GamepadKey(1, button)) ? fmt::format("button {} ", button) : "";
	}
	for (int axis = 1; axis <= 11; ++axis)
	{
		const float value = Input::RawAxis(fmt::format("Joy1 Axis {}", axis));
		// Any deflection counts: 0.04 is listed as +0.0 and so fails a comparison with an empty
		// text.
		pushed += value != 0.0f ? fmt::format("axis {} {:+.1f} ", axis, value) : "";
	}
	return pushed;
}

class GamepadModelTest : public UnseenWindowTest, public testing::WithParamInterface<GamepadModel>
{
protected:
	void SetUp() override
	{
		// The device must exist before the base class starts SDL, so that it is found at the
		// start. As a member, it also outlives TearDown, which quits SDL.
		m_Gamepad.emplace(GetParam().Name, GetParam().Id, GetParam().Layout);
		UnseenWindowTest::SetUp();
	}

	std::optional<KernelGamepad> m_Gamepad;
};

class SdlGamepadsTest : public UnseenWindowTest
{
protected:
	// Returns nullptr if the game has not opened the gamepad.
	static SDL_Joystick* PlugGamepad(const char* inName = "Gamepad")
	{
		SDL_VirtualJoystickDesc description{};
		description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
		description.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
		// The tests use SDL's controller constants as indexes of the virtual axes and buttons, so
		// there must be one for each constant.
		description.naxes = SDL_CONTROLLER_AXIS_MAX;
		description.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
		description.name = inName;
		description.userdata = const_cast<char*>(inName);
		// SDL takes a plain function pointer, so this can't capture anything. The name arrives
		// through userdata and goes into a static member.
		description.Rumble = [](void* inShaken, Uint16, Uint16) {
			s_Shaken += static_cast<const char*>(inShaken);
			return 0;
		};
		const int device = SDL_JoystickAttachVirtualEx(&description);
		EXPECT_GE(device, 0) << SDL_GetError();
		Input::Step();
		// A device index can change when other gamepads come or go, whereas the instance id stays.
		return SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(device));
	}
	static void PullOut(SDL_Joystick* inGamepad)
	{
		// Detaching needs the current device index, which is searched by instance id. The gamepad
		// must still be attached, as nothing else ends the loop.
		const SDL_JoystickID id = SDL_JoystickInstanceID(inGamepad);
		int device = 0;
		while (SDL_JoystickGetDeviceInstanceID(device) != id)
		{
			++device;
		}
		SDL_JoystickDetachVirtual(device);
		Input::Step();
	}

	// Names are appended, so that shaking a second gamepad shows up as well.
	static inline std::string s_Shaken;
};

} // namespace

TEST_P(GamepadModelTest, ButtonsAndAxesMatchTheirLabels)
{
	const GamepadLayout& layout = GetParam().Layout;
	ASSERT_FALSE(Input::GamepadNames().empty() || Input::GamepadNames()[0].empty());
	EXPECT_EQ(Pushed(), "") << "while it isn't touched";
	// Every input is released again and must leave nothing behind, so that the next one is judged
	// on its own.
	const auto expect = [this](int inType, int inNumber, int inValue, int inRest, const std::string& inPushed) {
		m_Gamepad->Tell(inType, inNumber, inValue);
		EXPECT_EQ(Pushed(), inPushed);
		m_Gamepad->Tell(inType, inNumber, inRest);
		EXPECT_EQ(Pushed(), "") << "after " << inPushed;
	};
	for (std::size_t i = 0; i < layout.Buttons.size(); ++i)
	{
		expect(EV_KEY, layout.Buttons[i], 1, 0, fmt::format("button {} ", i));
	}
	const auto [from, to] = layout.SticksReach;
	// Gives 0 for -32768 to 32767, 128 for 0 to 255 and 32768 for 0 to 65535.
	const int middle = (from + to + 1) / 2;
	expect(EV_ABS, layout.Sticks[0], to, middle, "axis 1 +1.0 ");
	expect(EV_ABS, layout.Sticks[1], from, middle, "axis 2 -1.0 ");
	expect(EV_ABS, layout.Sticks[2], to, middle, "axis 4 +1.0 ");
	expect(EV_ABS, layout.Sticks[3], from, middle, "axis 5 -1.0 ");
	// Some triggers are axes, others are buttons. Axis codes lie below ABS_CNT and button codes
	// above it.
	const auto typeOf = [](int inTrigger) { return inTrigger < ABS_CNT ? EV_ABS : EV_KEY; };
	expect(typeOf(layout.Triggers[0]), layout.Triggers[0], layout.TriggersReach, 0, "axis 3 +1.0 axis 9 +1.0 ");
	expect(typeOf(layout.Triggers[1]), layout.Triggers[1], layout.TriggersReach, 0, "axis 3 -1.0 axis 10 +1.0 ");
	expect(EV_ABS, ABS_HAT0X, 1, 0, "axis 6 +1.0 ");
	// Up is -1 here and becomes +1.0, whereas the sticks keep their sign.
	expect(EV_ABS, ABS_HAT0Y, -1, 0, "axis 7 +1.0 ");
}

INSTANTIATE_TEST_SUITE_P(Models, GamepadModelTest, testing::ValuesIn(MODELS));

TEST_F(SdlGamepadsTest, GamepadCanBePluggedInUsedAndUnplugged)
{
	SDL_Joystick* pad = PlugGamepad();
	ASSERT_NE(pad, nullptr);
	ASSERT_EQ(Input::GamepadNames().size(), 1u);

	SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_B, 1);
	SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_RIGHTX, 32767);
	Input::Step();
	EXPECT_TRUE(Input::IsHeld(GamepadKey(1, 1)));
	EXPECT_GT(Input::RawAxis("Joy1 Axis 4"), 0.9f);
	Input::Step();
	EXPECT_EQ(SDL_ShowCursor(SDL_QUERY), SDL_DISABLE) << "hidden while no mouse is used";

	PullOut(pad);
	EXPECT_EQ(Input::GamepadNames(), std::vector<std::string>{""});
	// The button was never released, so it must vanish with its gamepad.
	EXPECT_FALSE(Input::IsHeld(GamepadKey(1, 1)));
	Input::Step();
	EXPECT_EQ(SDL_ShowCursor(SDL_QUERY), SDL_ENABLE);
}

TEST_F(SdlGamepadsTest, UnpluggingTheFirstGamepadSwitchesToTheSecond)
{
	SDL_Joystick* first = PlugGamepad("First");
	SDL_Joystick* second = PlugGamepad("Second");
	ASSERT_TRUE(first != nullptr && second != nullptr);
	SDL_JoystickSetVirtualAxis(first, SDL_CONTROLLER_AXIS_LEFTX, -32767);
	SDL_JoystickSetVirtualButton(first, SDL_CONTROLLER_BUTTON_A, 1);
	SDL_JoystickSetVirtualAxis(second, SDL_CONTROLLER_AXIS_LEFTX, 32767);
	ASSERT_EQ(Pushed(), "button 0 axis 1 -1.0 ");

	PullOut(first);
	// The remaining gamepad moves to the front, and its stick, held since before, counts at once.
	EXPECT_EQ(Input::GamepadNames(), (std::vector<std::string>{"Second", ""}));
	EXPECT_EQ(Pushed(), "axis 1 +1.0 ");
	SDL_JoystickSetVirtualButton(second, SDL_CONTROLLER_BUTTON_B, 1);
	EXPECT_EQ(Pushed(), "button 1 axis 1 +1.0 ");
}

TEST_F(SdlGamepadsTest, PressingAButtonSwitchesToThatGamepad)
{
	SDL_Joystick* first = PlugGamepad("First");
	SDL_Joystick* second = PlugGamepad("Second");
	ASSERT_TRUE(first != nullptr && second != nullptr);
	SDL_JoystickSetVirtualButton(first, SDL_CONTROLLER_BUTTON_B, 1);
	SDL_JoystickSetVirtualAxis(first, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 32767);
	SDL_JoystickSetVirtualAxis(second, SDL_CONTROLLER_AXIS_RIGHTY, -32767);
	// Zero is the middle of the axis. After the switch below, neither axis 3 nor axis 9 may be
	// listed for it.
	SDL_JoystickSetVirtualAxis(second, SDL_CONTROLLER_AXIS_TRIGGERLEFT, 0); // some triggers rest in the middle at first
	EXPECT_EQ(Pushed(), "button 1 axis 3 -1.0 axis 10 +1.0 ") << "the other gamepad may lie on its stick";

	SDL_JoystickSetVirtualButton(second, SDL_CONTROLLER_BUTTON_A, 1);
	EXPECT_EQ(Pushed(), "button 0 axis 5 -1.0 ") << "no button of the first gamepad stays pressed";
	EXPECT_TRUE(Input::WentDown(GamepadKey(1, 0)));
	EXPECT_EQ(Input::GamepadNames(), (std::vector<std::string>{"Second", "First"}));
	// Takes one more step with the button still down, so that WentDown has to end.
	EXPECT_EQ(Pushed(), "button 0 axis 5 -1.0 ");
	EXPECT_FALSE(Input::WentDown(GamepadKey(0, 0))) << "still the same press";
	Input::Rumble(1.0f, 0.1);
	EXPECT_EQ(s_Shaken, "Second");

	// Neither a release nor a moved stick switches back. The directional pad does, although it is
	// reported as an axis.
	SDL_JoystickSetVirtualButton(first, SDL_CONTROLLER_BUTTON_B, 0);
	SDL_JoystickSetVirtualAxis(first, SDL_CONTROLLER_AXIS_LEFTX, 32767);
	EXPECT_EQ(Pushed(), "button 0 axis 5 -1.0 ");
	SDL_JoystickSetVirtualButton(first, SDL_CONTROLLER_BUTTON_DPAD_UP, 1);
	EXPECT_EQ(Pushed(), "axis 1 +1.0 axis 7 +1.0 ") << "the first gamepad takes over again";
}

TEST_F(SdlGamepadsTest, GamepadThatIsListedTwicePressesOnce)
{
	SDL_Joystick* shown[] = {PlugGamepad(), PlugGamepad()};
	int presses = 0;
	// Both twins change before the same step. The second step with the button down would reveal a
	// switch to the twin that counts as another press.
	for (const int isDown : {1, 1, 0, 0})
	{
		SDL_JoystickSetVirtualButton(shown[0], SDL_CONTROLLER_BUTTON_A, static_cast<Uint8>(isDown));
		SDL_JoystickSetVirtualButton(shown[1], SDL_CONTROLLER_BUTTON_A, static_cast<Uint8>(isDown));
		Input::Step();
		presses += Input::WentDown(GamepadKey(0, 0)) ? 1 : 0;
	}
	EXPECT_EQ(presses, 1);
}

TEST_F(SdlGamepadsTest, UnknownGamepadIsLoggedOnceAndWorksWithACustomMapping)
{
	constexpr std::array<int, 10> NUMBERED{BTN_THUMB2, BTN_THUMB, BTN_TOP,   BTN_TRIGGER, BTN_TOP2,
	                                       BTN_PINKIE, BTN_BASE3, BTN_BASE4, BTN_BASE5,   BTN_BASE6};
	const GamepadLayout layout{NUMBERED, {}, BLUETOOTH_STICKS, {0, 255}, {BTN_BASE, BTN_BASE2}};
	// The fixture has already started SDL. It is restarted, so that the gamepad and the log exist
	// before the search for devices.
	TearDown();
	const KernelGamepad gamepad("USB Gamepad", {BUS_USB, 0x1a34, 0xf7f1, 0x110}, layout);
	const LogLines log;
	SetUp();
	EXPECT_EQ(Pushed(), "");
	std::vector<std::string> lines = log.All();
	std::erase_if(lines, [](const std::string& inLine) { return !inLine.starts_with("'USB Gamepad' is ignored"); });
	ASSERT_EQ(lines.size(), 1u);
	// The id is the last word of the line.
	const std::string id = lines[0].substr(lines[0].rfind(' ') + 1);

	TearDown();
	// SDL reads this variable when it starts, hence another restart. Counted in ascending order,
	// BTN_THUMB2 is button 2 after BTN_TRIGGER and BTN_THUMB, and ABS_Z is axis 2 after ABS_X and
	// ABS_Y.
	setenv("SDL_GAMECONTROLLERCONFIG", (id + ",*,a:b2,rightx:a2,").c_str(), 1);
	SetUp();
	gamepad.Tell(EV_KEY, BTN_THUMB2, 1);
	gamepad.Tell(EV_ABS, ABS_Z, 255);
	EXPECT_EQ(Pushed(), "button 0 axis 4 +1.0 ");
}

} // namespace engine
