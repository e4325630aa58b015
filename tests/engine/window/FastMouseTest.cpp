#include "engine/core/Application.h"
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
		m_XTest = XOpenDisplay(nullptr);
		ASSERT_NE(m_XTest, nullptr);
		m_Other = XCreateSimpleWindow(m_XTest, DefaultRootWindow(m_XTest), 700, 100, 300, 300, 0, 0, 0);
		XMapWindow(m_XTest, m_Other);
		LockCursor(true);
	}
	void TearDown() override
	{
		XCloseDisplay(m_XTest);
		m_Input.reset();
		SDL_DestroyWindow(m_Window);
		SDL_Quit();
	}

	static void LockCursor(bool inIsCaught)
	{
		Input::SetCursorLocked(inIsCaught);
		Input::Step();
	}
	void Move(int inX, int inY, int inTimes = 1)
	{
		for (int i = 0; i < inTimes; ++i)
		{
			XTestFakeRelativeMotionEvent(m_XTest, inX, inY, CurrentTime);
		}
		XFlush(m_XTest);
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
		XSetInputFocus(m_XTest, inWindow, RevertToNone, CurrentTime);
		TakeMovement();
	}
	// Processes the input of one frame.
	void Step()
	{
		constexpr float STEPS = 20.0f; // mouse steps per unit of the axis
		Input::Step();
		m_Movement += Vector2(Input::RawAxis("Mouse X"), Input::RawAxis("Mouse Y")) * STEPS;
	}
	// Waits until all events are processed. Returns the movement that the game has seen since the last call, in mouse
	// steps.
	std::pair<long, long> TakeMovement()
	{
		for (int silent = 0; silent < 3; ++silent)
		{
			const Vector2 before = m_Movement;
			XSync(m_XTest, False);
			Step();
			silent = m_Movement == before ? silent : 0;
		}
		const Vector2 seen = std::exchange(m_Movement, {});
		return {std::lround(seen.X), std::lround(seen.Y)};
	}

	VirtualDisplay m_Display;
	SDL_Window* m_Window = nullptr;
	std::unique_ptr<SdlInput> m_Input;
	Display* m_XTest = nullptr;
	Window m_Other = 0; // a window of another program
	Vector2 m_Movement;
};

using Way = std::pair<long, long>;

} // namespace

TEST_F(FastMouseTest, NoMovementIsLostAtHighReportRates)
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
		EXPECT_EQ(TakeMovement(), Way(reports, -2 * reports)) << reportsPerSecond;
	}
}

TEST_F(FastMouseTest, OnlyALockedMouseTurnsTheView)
{
	for (int i = 0; i < 3; ++i)
	{
		LockCursor(false);
		Move(-1, 0, 100);
		EXPECT_EQ(TakeMovement(), Way(0, 0));
		Move(-1, 0, 100);
		XSync(m_XTest, False);
		LockCursor(true);
		EXPECT_EQ(TakeMovement(), Way(0, 0)) << "movement still in the queue is discarded";
		Move(3, 1, 100);
		EXPECT_EQ(TakeMovement(), Way(300, 100));
	}
}

TEST_F(FastMouseTest, MouseMovementInOtherWindowsIsIgnored)
{
	const auto pointer = [this] {
		Window window;
		unsigned int buttons;
		int x = 0;
		int y = 0;
		int ignored;
		XQueryPointer(m_XTest, DefaultRootWindow(m_XTest), &window, &window, &x, &y, &ignored, &ignored, &buttons);
		return std::pair(x, y);
	};
	Move(1, 0, 100);
	EXPECT_EQ(TakeMovement(), Way(100, 0));
	Focus(m_Other);
	XWarpPointer(m_XTest, None, m_Other, 0, 0, 0, 0, 50, 50);
	Move(1, 0, 100);
	EXPECT_EQ(TakeMovement(), Way(0, 0));
	const auto place = pointer();
	EXPECT_EQ(place, std::pair(850, 150));
	LockCursor(false); // the round ends
	TakeMovement();
	EXPECT_EQ(pointer(), place) << "the pointer must not be moved";
	LockCursor(true);

	Focus(WindowOfGame());
	Move(1, 0, 100);
	EXPECT_EQ(TakeMovement(), Way(100, 0));
}

TEST_F(FastMouseTest, NoMovementIsLostInAStall)
{
	for (int second = 0; second < 3; ++second)
	{
		XTestFakeButtonEvent(m_XTest, 1, True, CurrentTime);
		Move(1, 1, 8000);
	}
	XTestFakeButtonEvent(m_XTest, 1, False, CurrentTime);
	EXPECT_EQ(TakeMovement(), Way(24000, 24000));
	EXPECT_FALSE(Input::IsHeld(KeyCode::MouseLeft));
}

TEST_F(FastMouseTest, MouseMovementSwitchesFromGamepadToMouse)
{
	const int device = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
	                                             SDL_CONTROLLER_BUTTON_MAX, 0);
	Input::Step();
	SDL_Joystick* const gamepad = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(device));
	ASSERT_NE(gamepad, nullptr) << SDL_GetError();
	for (const bool isCaught : {true, false})
	{
		LockCursor(isCaught);
		TakeMovement();
		SDL_JoystickSetVirtualButton(gamepad, SDL_CONTROLLER_BUTTON_B, isCaught ? 1 : 0);
		SDL_JoystickSetVirtualAxis(gamepad, SDL_CONTROLLER_AXIS_LEFTX, isCaught ? 32767 : -32767);
		TakeMovement();
		EXPECT_TRUE(Input::UsesGamepad());
		LockCursor(!isCaught);
		TakeMovement();
		LockCursor(isCaught);
		TakeMovement();
		EXPECT_TRUE(Input::UsesGamepad()) << "the mouse hasn't moved";
		Move(1, 0, 100);
		TakeMovement();
		EXPECT_FALSE(Input::UsesGamepad()) << isCaught;
	}
}

TEST_F(FastMouseTest, CloseRequestsWithinAFrameAreNotLost)
{
	XEvent close{};
	close.xclient.type = ClientMessage;
	close.xclient.window = WindowOfGame();
	close.xclient.message_type = XInternAtom(m_XTest, "WM_PROTOCOLS", False);
	close.xclient.format = 32;
	close.xclient.data.l[0] = static_cast<long>(XInternAtom(m_XTest, "WM_DELETE_WINDOW", False));
	int closed = 0;
	constexpr int TIMES = 300;
	for (int i = 0; i < TIMES; ++i)
	{
		XSendEvent(m_XTest, close.xclient.window, False, NoEventMask, &close);
		XFlush(m_XTest);
		LockCursor(i % 2 == 0); // which takes a while
		XSync(m_XTest, False);
		Step();
		closed += Application::IsQuitting() ? 1 : 0;
		Application::Reset();
	}
	EXPECT_EQ(closed, TIMES);
}

TEST_F(FastMouseTest, InputRestoresTheFocusWithoutAWindowManager)
{
	for (const bool isKey : {true, false})
	{
		Focus(m_Other);
		// As when the other window closes: the root has the focus, and keys go to the window under the pointer.
		Focus(DefaultRootWindow(m_XTest));
		XWarpPointer(m_XTest, None, WindowOfGame(), 0, 0, 0, 0, 50, 50);
		Move(1, 0, 100);
		EXPECT_EQ(TakeMovement(), Way(0, 0));
		for (const int isDown : {True, False, True, False}) // SDL ignores a click that gains the focus
		{
			isKey ? XTestFakeKeyEvent(m_XTest, XKeysymToKeycode(m_XTest, XK_w), isDown, CurrentTime)
			      : XTestFakeButtonEvent(m_XTest, 1, isDown, CurrentTime);
		}
		TakeMovement();
		Move(1, 0, 100);
		EXPECT_EQ(TakeMovement(), Way(100, 0)) << isKey;
		Focus(WindowOfGame());
	}
}

TEST_F(FastMouseTest, PointerPositionIsKnownWhenTheFocusReturnsAfterTheRound)
{
	LockCursor(false);
	XWarpPointer(m_XTest, None, WindowOfGame(), 0, 0, 0, 0, 100, 50); // on a button
	TakeMovement();
	LockCursor(true);
	Move(20, 30, 3);
	TakeMovement();
	Focus(m_Other);
	LockCursor(false);
	Focus(WindowOfGame());
	const Vector2 place = Input::MousePosition();
	EXPECT_EQ(std::pair(std::lround(place.X), std::lround(place.Y)), Way(160, 480 - 140));
}

} // namespace engine
