#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/window/SdlInput.h"
#include "tests/support/VirtualDisplay.h"

#include <gtest/gtest.h>

#include <SDL2/SDL_syswm.h>
#include <X11/extensions/XTest.h>
#include <X11/keysym.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <thread>

namespace engine
{

namespace
{

// Simulated mouse with a high report rate (XTEST), in a real window that has the focus.
class FastMouseTest : public testing::Test
{
protected:
	void SetUp() override
	{
		setenv("DISPLAY", m_Display.Name().c_str(), 1);
		setenv("SDL_VIDEODRIVER", "x11", 1);
		SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // whichever window has the focus
		ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER), 0) << SDL_GetError();
		m_Window = SDL_CreateWindow("Test", 0, 0, 640, 480, 0);
		ASSERT_NE(m_Window, nullptr) << SDL_GetError();
		Screen::SetResolution(640, 480);
		m_Input = std::make_unique<SdlInput>(*m_Window, [] {});
		m_Hand = XOpenDisplay(nullptr);
		ASSERT_NE(m_Hand, nullptr);
		m_Other = XCreateSimpleWindow(m_Hand, DefaultRootWindow(m_Hand), 700, 100, 300, 300, 0, 0, 0);
		XMapWindow(m_Hand, m_Other);
		Catch(true);
	}
	void TearDown() override
	{
		XCloseDisplay(m_Hand);
		m_Input.reset();
		SDL_DestroyWindow(m_Window);
		SDL_Quit();
	}

	static void Catch(bool inIsCaught)
	{
		Input::SetCursorLocked(inIsCaught);
		Input::Step();
	}
	void Move(int inX, int inY, int inTimes = 1)
	{
		for (int i = 0; i < inTimes; ++i)
		{
			XTestFakeRelativeMotionEvent(m_Hand, inX, inY, CurrentTime);
		}
		XFlush(m_Hand);
	}
	Window WindowOfGame() const
	{
		SDL_SysWMinfo window{};
		SDL_VERSION(&window.version);
		SDL_GetWindowWMInfo(m_Window, &window);
		return window.info.x11.window;
	}
	void Focus(Window inWindow)
	{
		XSetInputFocus(m_Hand, inWindow, RevertToNone, CurrentTime);
		Seen();
	}
	// Processes the input of one frame.
	void Step()
	{
		constexpr float STEPS = 20.0f; // mouse steps per unit of the axis
		Input::Step();
		m_Seen += Vector2(Input::RawAxis("Mouse X"), Input::RawAxis("Mouse Y")) * STEPS;
	}
	// Waits until all events are processed. Returns the movement that the game has seen since the last call, in mouse
	// steps.
	std::pair<long, long> Seen()
	{
		for (int silent = 0; silent < 3; ++silent)
		{
			const Vector2 before = m_Seen;
			XSync(m_Hand, False);
			Step();
			silent = m_Seen == before ? silent : 0;
		}
		const Vector2 seen = std::exchange(m_Seen, {});
		return {std::lround(seen.X), std::lround(seen.Y)};
	}

	VirtualDisplay m_Display;
	SDL_Window* m_Window = nullptr;
	std::unique_ptr<SdlInput> m_Input;
	Display* m_Hand = nullptr;
	Window m_Other = 0; // a window of another program
	Vector2 m_Seen;
};

using Way = std::pair<long, long>;

} // namespace

TEST_F(FastMouseTest, EachStepCountsHoweverManyComeInASecond)
{
	using namespace std::chrono;
	for (const int reportsPerSecond : {125, 1000, 8000})
	{
		const int reports = reportsPerSecond / 4;
		const auto start = steady_clock::now();
		for (int i = 0; i < reports; ++i)
		{
			std::this_thread::sleep_until(start + microseconds(1000000 / reportsPerSecond * i));
			Move(1, -2);
			if (i % (reportsPerSecond / 60 + 1) == 0)
			{
				Step();
			}
		}
		EXPECT_EQ(Seen(), Way(reports, -2 * reports)) << reportsPerSecond;
	}
}

TEST_F(FastMouseTest, OnlyACaughtMouseTurnsAndFromThereOn)
{
	for (int i = 0; i < 3; ++i)
	{
		Catch(false);
		Move(-1, 0, 100);
		EXPECT_EQ(Seen(), Way(0, 0));
		Move(-1, 0, 100);
		XSync(m_Hand, False);
		Catch(true);
		EXPECT_EQ(Seen(), Way(0, 0)) << "what was on its way";
		Move(3, 1, 100);
		EXPECT_EQ(Seen(), Way(300, 100));
	}
}

TEST_F(FastMouseTest, AnotherWindowsMouseTurnsNobody)
{
	const auto pointer = [this] {
		Window window;
		unsigned int buttons;
		int x = 0;
		int y = 0;
		int ignored;
		XQueryPointer(m_Hand, DefaultRootWindow(m_Hand), &window, &window, &x, &y, &ignored, &ignored, &buttons);
		return std::pair(x, y);
	};
	Move(1, 0, 100);
	EXPECT_EQ(Seen(), Way(100, 0));
	Focus(m_Other);
	XWarpPointer(m_Hand, None, m_Other, 0, 0, 0, 0, 50, 50);
	Move(1, 0, 100);
	EXPECT_EQ(Seen(), Way(0, 0));
	const auto place = pointer();
	EXPECT_EQ(place, std::pair(850, 150));
	Catch(false); // the round ends
	Seen();
	EXPECT_EQ(pointer(), place) << "nobody takes it out of his hand";
	Catch(true);

	Focus(WindowOfGame());
	Move(1, 0, 100);
	EXPECT_EQ(Seen(), Way(100, 0));
}

TEST_F(FastMouseTest, AHaltLosesNothing)
{
	for (int second = 0; second < 3; ++second)
	{
		XTestFakeButtonEvent(m_Hand, 1, True, CurrentTime);
		Move(1, 1, 8000);
	}
	XTestFakeButtonEvent(m_Hand, 1, False, CurrentTime);
	EXPECT_EQ(Seen(), Way(24000, 24000));
	EXPECT_FALSE(Input::IsHeld(KeyCode::MouseLeft));
}

TEST_F(FastMouseTest, WhoLaysTheGamepadDownSeesThePointerAsSoonAsHeMovesIt)
{
	const int device = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
	                                             SDL_CONTROLLER_BUTTON_MAX, 0);
	Input::Step();
	SDL_Joystick* const gamepad = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(device));
	ASSERT_NE(gamepad, nullptr) << SDL_GetError();
	for (const bool isCaught : {true, false})
	{
		Catch(isCaught);
		Seen();
		SDL_JoystickSetVirtualButton(gamepad, SDL_CONTROLLER_BUTTON_B, isCaught ? 1 : 0);
		SDL_JoystickSetVirtualAxis(gamepad, SDL_CONTROLLER_AXIS_LEFTX, isCaught ? 32767 : -32767);
		Seen();
		EXPECT_TRUE(Input::UsesGamepad());
		Catch(!isCaught);
		Seen();
		Catch(isCaught);
		Seen();
		EXPECT_TRUE(Input::UsesGamepad()) << "nobody has moved it";
		Move(1, 0, 100);
		Seen();
		EXPECT_FALSE(Input::UsesGamepad()) << isCaught;
	}
}

TEST_F(FastMouseTest, WhatTheDesktopTellsInTheMidstOfAFrameCounts)
{
	XEvent close{};
	close.xclient.type = ClientMessage;
	close.xclient.window = WindowOfGame();
	close.xclient.message_type = XInternAtom(m_Hand, "WM_PROTOCOLS", False);
	close.xclient.format = 32;
	close.xclient.data.l[0] = static_cast<long>(XInternAtom(m_Hand, "WM_DELETE_WINDOW", False));
	int closed = 0;
	constexpr int TIMES = 300;
	for (int i = 0; i < TIMES; ++i)
	{
		XSendEvent(m_Hand, close.xclient.window, False, NoEventMask, &close);
		XFlush(m_Hand);
		Catch(i % 2 == 0); // which takes a while
		XSync(m_Hand, False);
		Step();
		closed += Application::IsQuitting() ? 1 : 0;
		Application::Reset();
	}
	EXPECT_EQ(closed, TIMES);
}

TEST_F(FastMouseTest, WithoutAWindowManagerWhoeverPlaysOnIsBack)
{
	for (const bool isKey : {true, false})
	{
		Focus(m_Other);
		// As when the other window closes: the root has the focus, and keys go to the window under the pointer.
		Focus(DefaultRootWindow(m_Hand));
		XWarpPointer(m_Hand, None, WindowOfGame(), 0, 0, 0, 0, 50, 50);
		Move(1, 0, 100);
		EXPECT_EQ(Seen(), Way(0, 0));
		for (const int isDown : {True, False, True, False}) // SDL ignores a click that gains the focus
		{
			isKey ? XTestFakeKeyEvent(m_Hand, XKeysymToKeycode(m_Hand, XK_w), isDown, CurrentTime)
			      : XTestFakeButtonEvent(m_Hand, 1, isDown, CurrentTime);
		}
		Seen();
		Move(1, 0, 100);
		EXPECT_EQ(Seen(), Way(100, 0)) << isKey;
		Focus(WindowOfGame());
	}
}

TEST_F(FastMouseTest, WhoComesBackAfterTheRoundClicksWhereHisPointerIs)
{
	Catch(false);
	XWarpPointer(m_Hand, None, WindowOfGame(), 0, 0, 0, 0, 100, 50); // on a button
	Seen();
	Catch(true);
	Move(20, 30, 3);
	Seen();
	Focus(m_Other);
	Catch(false);
	Focus(WindowOfGame());
	const Vector2 place = Input::MousePosition();
	EXPECT_EQ(std::pair(std::lround(place.X), std::lround(place.Y)), Way(160, 480 - 140));
}

} // namespace engine
