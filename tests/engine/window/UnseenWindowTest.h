#pragma once

#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/window/SdlInput.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>

namespace engine
{

// Fixture for input events, with a window of SDL's dummy driver.
class UnseenWindowTest : public testing::Test
{
protected:
	void SetUp() override
	{
		setenv("SDL_VIDEODRIVER", "dummy", 1);
		SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // this window never has the focus
		ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER), 0) << SDL_GetError();
		m_Window = SDL_CreateWindow("Test", 0, 0, 640, 480, 0);
		ASSERT_NE(m_Window, nullptr) << SDL_GetError();
		Screen::SetResolution(1280, 960); // a high-DPI display
		m_Input = std::make_unique<SdlInput>(*m_Window, [] {});
		Input::Step();
	}
	void TearDown() override
	{
		m_Input.reset();
		SDL_DestroyWindow(m_Window);
		SDL_Quit();
	}

	static void Tell(SDL_Event inEvent)
	{
		SDL_PushEvent(&inEvent);
		Input::Step();
	}

	SDL_Window* m_Window = nullptr;
	std::unique_ptr<SdlInput> m_Input;
};

} // namespace engine
