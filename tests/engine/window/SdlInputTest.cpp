/*
 * Pushes handmade SDL events into the queue and checks what the game makes of them: keys, pointer,
 * touches, focus, quitting and whether a frame is rendered. Most tests use Tell, which lets Input
 * take a step after each event, so a press and its release fall into different steps. The test of
 * the full queue calls HandleWindowEvents itself, and the one about rendering runs whole frames
 * with a CountingDevice as the current device.
 */
#include "engine/core/Application.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/render/DrawDevice.h"
#include "tests/engine/window/UnseenWindowTest.h"

#include <gtest/gtest.h>

#include <functional>

namespace engine
{

namespace
{

// Counts the rendered frames.
class CountingDevice final : public DrawDevice
{
public:
	// Frames are drawn by the current device, so the object registers itself for its lifetime. The
	// destructor has to undo this, or a dangling pointer would remain.
	CountingDevice() { SetCurrent(this); }
	~CountingDevice() override { SetCurrent(nullptr); }

	void DrawFrame() override { ++Count; }
	void PresentAgain() override {}
	void DrawCamera(Camera&) override {}
	void DrawCanvas(const CanvasGeometry&) override {}
	std::shared_ptr<Font> OpenFont(const std::string&, int) override { return nullptr; }
	void ReadModel(const std::string&, Mesh&) override {}
	std::vector<std::uint8_t> ReadFramebuffer() override { return {}; }
	bool SaveScreenshot(const std::string&) override { return false; }
	const DrawStatistics& Statistics() const override { return m_Statistics; }

	int Count = 0;

private:
	// Exists because Statistics() returns a reference, which needs an object that outlives the
	// call.
	DrawStatistics m_Statistics;
};

class SdlInputTest : public UnseenWindowTest
{
protected:
	// A key has a position (scancode) and a character in the player's keyboard layout (keycode).
	static void TellKey(SDL_Scancode inPlace, SDL_Keycode inKey, bool inIsDown)
	{
		SDL_Event event{};
		event.type = inIsDown ? SDL_KEYDOWN : SDL_KEYUP;
		event.key.state = inIsDown ? SDL_PRESSED : SDL_RELEASED;
		event.key.keysym.scancode = inPlace;
		event.key.keysym.sym = inKey;
		Tell(event);
	}
};

} // namespace

TEST_F(SdlInputTest, KeysGoByTheirPositionOnAnyKeyboardLayout)
{
	// For keys that write a character, SDL's keycode is its Unicode code point.
	constexpr SDL_Keycode RUSSIAN_W = 0x446;
	struct Case
	{
		SDL_Scancode Place;
		SDL_Keycode Written;
		KeyCode Key;
	};
	// Letters and digits go by the place: on a French keyboard, the place of W writes z and that
	// of 1 writes an ampersand. Escape goes by what is written, so that swapped keys work.
	for (const auto& [place, written, key] :
	     {Case{SDL_SCANCODE_W, SDLK_w, KeyCode::W}, Case{SDL_SCANCODE_W, RUSSIAN_W, KeyCode::W},
	      Case{SDL_SCANCODE_W, SDLK_z, KeyCode::W}, Case{SDL_SCANCODE_Q, SDLK_a, KeyCode::Q},
	      Case{SDL_SCANCODE_5, SDLK_5, KeyCode::Digit5}, Case{SDL_SCANCODE_1, SDLK_AMPERSAND, KeyCode::Digit1},
	      Case{SDL_SCANCODE_0, 0xe0, KeyCode::Digit0}, Case{SDL_SCANCODE_F7, SDLK_F7, KeyCode::F7},
	      Case{SDL_SCANCODE_KP_3, SDLK_KP_3, KeyCode::Keypad3},
	      Case{SDL_SCANCODE_LSHIFT, SDLK_LSHIFT, KeyCode::LeftShift},
	      Case{SDL_SCANCODE_CAPSLOCK, SDLK_ESCAPE, KeyCode::Escape}, // some players swap these two
	      Case{SDL_SCANCODE_AC_BACK, SDLK_AC_BACK, KeyCode::Escape}})
	{
		const std::string name = std::string(SDL_GetScancodeName(place)) + " writes " + SDL_GetKeyName(written);
		TellKey(place, written, true);
		EXPECT_TRUE(Input::WentDown(key)) << name;
		// The release also prepares the next case. Several in a row expect W, and a key that is
		// still held can't go down again.
		TellKey(place, written, false);
		EXPECT_TRUE(Input::WentUp(key)) << name;
	}
	// The reverse check: on a Dvorak keyboard, w is written at the place of the comma.
	TellKey(SDL_SCANCODE_COMMA, SDLK_w, true);
	EXPECT_FALSE(Input::IsHeld(KeyCode::W));
}

TEST_F(SdlInputTest, MouseAndTouchesUseThePixelsOfTheGame)
{
	SDL_Event event{};
	event.type = SDL_MOUSEMOTION;
	event.motion.x = 160;
	event.motion.y = 120;
	Tell(event);
	// The window has 640 x 480 points and the screen 1280 x 960 pixels, so positions double. SDL
	// counts y from the top, the game from the bottom: (480 - 120) * 2 = 720.
	EXPECT_EQ(Input::MousePosition(), Vector2(320.0f, 720.0f));

	event = {};
	event.type = SDL_MOUSEBUTTONDOWN;
	event.button.button = SDL_BUTTON_RIGHT;
	event.button.state = SDL_PRESSED;
	Tell(event);
	EXPECT_TRUE(Input::IsHeld(KeyCode::MouseRight));

	event = {};
	event.type = SDL_FINGERDOWN;
	// Touches are fractions of the window: 0.25 * 1280 = 320 and (1 - 0.25) * 960 = 720.
	event.tfinger.x = 0.25f;
	event.tfinger.y = 0.25f;
	Tell(event);
	ASSERT_EQ(Input::Touches().size(), 1u);
	EXPECT_EQ(Input::Touches()[0].Position, Vector2(320.0f, 720.0f));
}

TEST_F(SdlInputTest, UnlockedPointerReturnsToTheCentre)
{
	SDL_Event event{};
	event.type = SDL_MOUSEMOTION;
	event.motion.x = 600;
	event.motion.y = 400;
	Tell(event);
	Input::SetCursorLocked(true);
	Input::Step();
	Input::SetCursorLocked(false);
	Input::Step();
	// Half of 1280 x 960. The pointer was at (1200, 160) before it was locked.
	EXPECT_EQ(Input::MousePosition(), Vector2(640.0f, 480.0f)) << "not on the button that was clicked last";
	EXPECT_EQ(Input::RawAxis("Mouse X"), 0.0f) << "recentring must not turn the view";
}

TEST_F(SdlInputTest, UnlockedPointerTurnsTheViewOnlyWhileDragging)
{
	struct Case
	{
		bool IsCaught;
		Uint32 Buttons;
		bool IsTurning;
	};
	for (const Case& way : {Case{false, 0, false}, Case{false, SDL_BUTTON_LMASK, true}, Case{true, 0, true}})
	{
		Input::SetCursorLocked(way.IsCaught);
		Input::Step();
		SDL_Event event{};
		event.type = SDL_MOUSEMOTION;
		// The motion event itself says which buttons are down. No button event is sent here.
		event.motion.state = way.Buttons;
		event.motion.xrel = 40;
		Tell(event);
		EXPECT_EQ(Input::RawAxis("Mouse X") > 0.0f, way.IsTurning) << way.IsCaught << way.Buttons;
	}
	// The last case leaves the pointer locked, and neither SetUp nor TearDown unlocks it.
	Input::SetCursorLocked(false);
}

TEST_F(SdlInputTest, LosingTheFocusReleasesAllKeys)
{
	TellKey(SDL_SCANCODE_W, SDLK_w, true);
	SDL_Event event{};
	event.type = SDL_WINDOWEVENT;
	event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
	Tell(event);
	// No SDL_KEYUP was pushed, so only the loss of focus can have released the key.
	EXPECT_FALSE(Input::IsHeld(KeyCode::W));
}

TEST_F(SdlInputTest, FullEventQueueDoesNotBlockClosingTheWindow)
{
	SDL_Event event{};
	event.type = SDL_MOUSEMOTION;
	for (int frame = 0; frame < 600; ++frame)
	{
		// Makes 8000 / 60 = 133 events per frame, 79800 in all. SDL's queue holds 65535, so if
		// they piled up, SDL_QUIT would no longer fit in.
		for (event.motion.x = 0; event.motion.x < 8000 / 60; ++event.motion.x)
		{
			SDL_PushEvent(&event);
		}
		m_Input->HandleWindowEvents();
	}
	event.type = SDL_QUIT;
	SDL_PushEvent(&event);
	m_Input->HandleWindowEvents();
	EXPECT_TRUE(Application::IsQuitting());
	// Quitting is a state of the whole process and would last into later tests.
	Application::Reset();
}

TEST_F(SdlInputTest, VisibleWindowIsAlwaysRendered)
{
	CountingDevice device;
	const auto draws = [&device] {
		const int before = device.Count;
		Frame::Run(Time::SERVER_FRAME);
		return device.Count > before;
	};
	EXPECT_TRUE(draws());
	SDL_HideWindow(m_Window);
	EXPECT_FALSE(draws());
	EXPECT_FALSE(draws());
	SDL_ShowWindow(m_Window);
	EXPECT_TRUE(draws()) << "at once";

	SDL_HideWindow(m_Window);
	EXPECT_FALSE(draws());
	SDL_ShowWindow(m_Window);
	// Drops the event of SDL_ShowWindow, so that the frame has to notice the visible window
	// without it.
	SDL_FlushEvent(SDL_WINDOWEVENT); // some window managers don't send these events
	SDL_Event event{};
	event.type = SDL_WINDOWEVENT;
	event.window.event = SDL_WINDOWEVENT_FOCUS_GAINED;
	SDL_PushEvent(&event);
	EXPECT_TRUE(draws()) << "any later event is enough";

	// A hidden window still renders now and then. Otherwise players who return to a match that was loaded meanwhile
	// would wait for its first frame.
	SDL_HideWindow(m_Window);
	int pictures = 0;
	for (int frame = 0; frame < 20 * 30; ++frame)
	{
		pictures += draws() ? 1 : 0;
	}
	// Three or four pictures in 600 frames, so roughly one in 150 to 200.
	EXPECT_GE(pictures, 3);
	EXPECT_LE(pictures, 4) << "a hidden window rarely renders";
}

} // namespace engine
