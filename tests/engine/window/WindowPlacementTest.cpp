/*
 * Checks the size and position of the game's window and the keys that it handles itself. Open
 * creates a WindowPlacement and an SdlInput for its window, which offers each key event to
 * TakesKey. Press sends a key through both within one frame, after which the tests look at the
 * window, the full-screen state and the keys that Input holds.
 */
#include "engine/window/WindowPlacement.h"

#include "engine/core/Application.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/window/SdlInput.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>

namespace engine
{

namespace
{

// The tests run on a small display without a window manager.
class WindowPlaceTest : public testing::Test
{
protected:
	void SetUp() override
	{
		setenv("SDL_VIDEODRIVER", "dummy", 1);
		ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0) << SDL_GetError();
		ASSERT_EQ(SDL_GetDisplayBounds(0, &m_Display), 0) << SDL_GetError();
	}
	void TearDown() override
	{
		// The input goes first, because it uses the window and calls the placement. Both must be
		// gone before SDL quits.
		m_Input.reset();
		m_Placement.reset();
		SDL_Quit();
	}

	void Open(const WindowOptions& inOptions)
	{
		m_Placement.emplace(inOptions, 0u);
		// A failure only leaves this method, and the calling test goes on.
		ASSERT_NE(m_Placement->Get(), nullptr) << SDL_GetError();
		m_Input.emplace(
		    *m_Placement->Get(), [] {},
		    [this](const SDL_KeyboardEvent& inEvent) { return m_Placement->TakesKey(inEvent); });
		Input::Step();
	}
	SDL_Rect Place() const
	{
		// Asks SDL instead of the placement, so the real window is checked.
		SDL_Rect place;
		SDL_GetWindowPosition(m_Placement->Get(), &place.x, &place.y);
		SDL_GetWindowSize(m_Placement->Get(), &place.w, &place.h);
		return place;
	}
	// Presses a key within one frame.
	void Press(SDL_Keycode inKey, Uint16 inModifiers = KMOD_NONE, bool inIsRepeated = false)
	{
		SDL_Event event{};
		event.type = SDL_KEYDOWN;
		event.key.state = SDL_PRESSED;
		event.key.repeat = inIsRepeated ? 1 : 0;
		event.key.keysym.sym = inKey;
		event.key.keysym.mod = inModifiers;
		SDL_PushEvent(&event);
		Input::Step();
		// Must follow the step of Input, in which TakesKey sees the event. The tests read the
		// state only afterwards.
		m_Placement->Step();
	}

	SDL_Rect m_Display{};
	std::optional<WindowPlacement> m_Placement;
	std::optional<SdlInput> m_Input;
};

} // namespace

TEST_F(WindowPlaceTest, WindowNeverExceedsItsDisplay)
{
	for (const bool isFull : {false, true})
	{
		for (const int size : {320, m_Display.w, 4000})
		{
			Open({.Width = size, .Height = size, .IsFullScreen = isFull});
			if (isFull)
			{
				// Leaves full screen, so the size of the restored window is checked.
				Press(SDLK_F11);
			}
			const SDL_Rect place = Place();
			SDL_Rect inside;
			// A rectangle that equals its intersection with the display lies completely inside.
			// Height is checked only this way.
			EXPECT_TRUE(SDL_IntersectRect(&place, &m_Display, &inside) && SDL_RectEquals(&place, &inside))
			    << size << " becomes " << place.w << " x " << place.h << " at " << place.x << ", " << place.y;
			EXPECT_EQ(place.w, std::min(size, m_Display.w));
			SDL_DestroyWindow(m_Placement->Get());
		}
	}
}

TEST_F(WindowPlaceTest, WindowShortcutsDoNotReachTheGame)
{
	struct Case
	{
		SDL_Keycode Key;
		Uint16 Modifiers;
		bool IsRepeated;
		bool IsChanging;
		KeyCode Heard; // None if only the window handles it
	};
	constexpr Case CASES[] = {
	    {SDLK_F11, KMOD_NONE, false, true, KeyCode::None},    {SDLK_F11, KMOD_NONE, true, false, KeyCode::None},
	    {SDLK_RETURN, KMOD_RALT, false, true, KeyCode::None}, {SDLK_KP_ENTER, KMOD_LALT, false, true, KeyCode::None},
	    {SDLK_RETURN, KMOD_LALT, true, false, KeyCode::None}, {SDLK_RETURN, KMOD_LSHIFT, false, false, KeyCode::Return},
	    {SDLK_F4, KMOD_NONE, false, false, KeyCode::F4},
	};
	Open({.Width = 640, .Height = 480});
	for (const Case& press : CASES)
	{
		// The state carries over from case to case, so each one is compared with the state before
		// it.
		const bool wasFull = m_Placement->IsFullScreen();
		Press(press.Key, press.Modifiers, press.IsRepeated);
		EXPECT_EQ(m_Placement->IsFullScreen() != wasFull, press.IsChanging) << SDL_GetKeyName(press.Key);
		for (const KeyCode key : {KeyCode::F11, KeyCode::Return, KeyCode::KeypadEnter, KeyCode::F4})
		{
			EXPECT_EQ(Input::IsHeld(key), key == press.Heard) << SDL_GetKeyName(press.Key);
		}
		// Without the release, Return would still be held in the case of F4.
		SDL_Event up{};
		up.type = SDL_KEYUP;
		up.key.keysym.sym = press.Key;
		SDL_PushEvent(&up);
		Input::Step();
	}
}

TEST_F(WindowPlaceTest, AltF4QuitsInFullScreen)
{
	Open({.IsFullScreen = true});
	// Without Alt, F4 reaches the game, as the cases above show.
	Press(SDLK_F4, KMOD_LALT);
	EXPECT_TRUE(Application::IsQuitting());
	Application::Reset();
}

} // namespace engine
