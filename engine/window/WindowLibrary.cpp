#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/render/Screen.h"
#include "engine/render/Window.h"
#include "engine/window/GlDrawDevice.h"

#include <SDL2/SDL.h>

#include <memory>

namespace engine
{

namespace
{

class SdlWindow final : public WindowLibrary
{
public:
	~SdlWindow() override;

	bool Open(const WindowOptions& inOptions);
	bool IsOffscreen() const override { return m_IsOffscreen; }

private:
	bool CreateContext(const WindowOptions& inOptions);

	SDL_Window* m_Window = nullptr;
	SDL_GLContext m_Context = nullptr;
	bool m_IsOffscreen = false;
	std::unique_ptr<GlDrawDevice> m_Device;
};

SdlWindow::~SdlWindow()
{
	DrawDevice::SetCurrent(nullptr);
	m_Device.reset();
	IsContextAlive() = false;
	SDL_GL_DeleteContext(m_Context);
	SDL_DestroyWindow(m_Window);
	SDL_Quit();
}

bool SdlWindow::Open(const WindowOptions& inOptions)
{
	// SDL must not take the signals that end a server or a test.
	SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
	if (!inOptions.IsOffscreen && SDL_Init(SDL_INIT_VIDEO) == 0 && CreateContext(inOptions))
	{
		m_IsOffscreen = std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
	}
	else
	{
		SDL_Quit();
		SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
		m_IsOffscreen = true;
		if (SDL_Init(SDL_INIT_VIDEO) != 0 || !CreateContext(inOptions))
		{
			Log::Error(std::string("There is no way to draw: ") + SDL_GetError());
			return false;
		}
	}
	IsContextAlive() = true;
	int width = 0;
	int height = 0;
	SDL_GL_GetDrawableSize(m_Window, &width, &height);
	float dotsPerInch = 96.0f;
	SDL_GetDisplayDPI(0, nullptr, &dotsPerInch, nullptr);
	Screen::SetDisplay(width, height, dotsPerInch);
	m_Device = std::make_unique<GlDrawDevice>(
	    GlDrawDevice::Display{width, height, m_IsOffscreen, [this] { SDL_GL_SwapWindow(m_Window); }});
	DrawDevice::SetCurrent(m_Device.get());
	return true;
}

bool SdlWindow::CreateContext(const WindowOptions& inOptions)
{
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
	SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
	const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
	                     (inOptions.IsFullScreen ? Uint32{SDL_WINDOW_FULLSCREEN_DESKTOP} : 0u);
	m_Window = SDL_CreateWindow(inOptions.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
	                            inOptions.Width, inOptions.Height, flags);
	m_Context = m_Window != nullptr ? SDL_GL_CreateContext(m_Window) : nullptr;
	return m_Context != nullptr;
}

} // namespace

} // namespace engine

extern "C" engine::WindowLibrary* OpenWindowLibrary(const engine::WindowOptions& inOptions)
{
	auto window = std::make_unique<engine::SdlWindow>();
	return window->Open(inOptions) ? window.release() : nullptr;
}
