#include "engine/audio/AudioOutput.h"
#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/render/AbiCheck.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Screen.h"
#include "engine/render/Window.h"
#include "engine/window/GlDrawDevice.h"
#include "engine/window/OpenAlDevice.h"
#include "engine/window/SdlInput.h"
#include "engine/window/SoundContext.h"
#include "engine/window/SoundRecorder.h"
#include "engine/window/WindowPlacement.h"

#include <SDL2/SDL.h>
#include <X11/Xlib.h>
#include <cstdlib>
#include <malloc.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>

namespace engine
{

namespace
{

class SdlWindow final : public WindowLibrary
{
public:
	~SdlWindow() override;

	// Returns an empty string, or the reason why nothing can render.
	std::string Open(const WindowOptions& inOptions);
	bool IsOffscreen() const override { return m_IsOffscreen; }
	void SetKeepsAwake(bool inKeepsAwake) override
	{
		inKeepsAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
	}

private:
	std::string FindDisplay(const WindowOptions& inOptions);
	bool CreateContext(const WindowOptions& inOptions);
	void ReportDeviceFacts() const;
	void FollowSize();
	void Show();
	void LimitQueue();

	SDL_Window* m_Window = nullptr;
	std::optional<WindowPlacement> m_Placement; // only for a visible window
	SDL_GLContext m_Context = nullptr;
	GLsync m_LastFrame = nullptr;
	bool m_IsOffscreen = false;
	std::unique_ptr<GlDrawDevice> m_Device;
	std::unique_ptr<SdlInput> m_Input;
};

// Starts SDL with the given video driver, or with any for nullptr. Keeps a suitable one that is already running.
bool StartSdl(const char* inDriver)
{
	if (SDL_WasInit(SDL_INIT_VIDEO) != 0)
	{
		if (inDriver == nullptr || std::string_view(SDL_GetCurrentVideoDriver()) == inDriver)
		{
			return true;
		}
		SDL_Quit();
	}
	// Overrides the environment: some desktops name a driver for all programs, which would show a window that was not
	// wanted.
	inDriver != nullptr ? SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, inDriver, SDL_HINT_OVERRIDE)
	                    : SDL_ResetHint(SDL_HINT_VIDEODRIVER);
	return SDL_Init(SDL_INIT_VIDEO | (inDriver == nullptr ? SDL_INIT_GAMECONTROLLER : 0u)) == 0;
}

// Whether SDL uses a desktop, not a console or offscreen rendering.
bool IsAtDisplay()
{
	const char* const driver = SDL_GetCurrentVideoDriver();
	return driver != nullptr && (std::string_view(driver) == "x11" || std::string_view(driver) == "wayland");
}

std::string ReasonOfDriver()
{
	const std::string words = SDL_GetError();
	return (words.empty() ? "" : words + ". ") + (words.find("GLX is not supported") != std::string::npos
	                                                  ? "With SDL_VIDEO_X11_FORCE_EGL=1 in the environment it may work"
	                                                  : "The graphics driver must offer OpenGL ES 3");
}

SdlWindow::~SdlWindow()
{
	AudioOutput::SetDevice(nullptr);
	m_Input.reset();
	DrawDevice::SetCurrent(nullptr);
	m_Device.reset();
	SetCurrentContext(false);
	// With GALLIUM_NOOP=1, Mesa 25 crashes here: that driver claims mesh shaders, but can't unbind them.
	if (std::getenv("GALLIUM_NOOP") == nullptr)
	{
		SDL_GL_DeleteContext(m_Context);
	}
	SDL_DestroyWindow(m_Window);
	// SDL and the driver stay loaded until the process ends; parts of them may still be in use.
}

std::string SdlWindow::Open(const WindowOptions& inOptions)
{
	SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
	// Shown by desktops that list what keeps the screen awake.
	SDL_SetHint(SDL_HINT_APP_NAME, inOptions.Title.c_str());
	// Software renderers allocate and free large buffers in every frame. Keeps that memory in the process, since
	// getting it anew costs more than rendering into it.
	mallopt(M_MMAP_THRESHOLD, 1 << 28);
	mallopt(M_TRIM_THRESHOLD, 1 << 28);
	// Touches raise no mouse events.
	SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
	if (std::string problem = FindDisplay(inOptions); !problem.empty())
	{
		return problem;
	}
	SetCurrentContext(true);
	ReportDeviceFacts();
	if (UsesSoftwareRenderer())
	{
		RenderQuality::Current() = RenderQuality::Low();
	}
	m_Device = std::make_unique<GlDrawDevice>(inOptions, m_IsOffscreen, [this] { Show(); });
	FollowSize();
	DrawDevice::SetCurrent(m_Device.get());
	if (!m_IsOffscreen)
	{
		m_Input = std::make_unique<SdlInput>(
		    *m_Window, [this] { FollowSize(); },
		    [this](const SDL_KeyboardEvent& inEvent) { return m_Placement->TakesKey(inEvent); });
	}
	// Without a window there is no listener, but OpenAL may have been told to write a file.
	if (!m_IsOffscreen || std::getenv("ALSOFT_DRIVERS") != nullptr)
	{
		AudioOutput::SetDevice(OpenAlDevice::Open(SoundContext::Open()));
	}
	return {};
}

std::string SdlWindow::FindDisplay(const WindowOptions& inOptions)
{
	const std::string display = inOptions.IsOffscreen ? "" : Window::DisplayName();
	if (display.empty())
	{
		const bool isShown = !inOptions.IsOffscreen && StartSdl(nullptr) && CreateContext(inOptions);
		return isShown || (StartSdl("offscreen") && CreateContext(inOptions)) ? "" : ReasonOfDriver();
	}
	// Fails if the named display cannot be reached. SDL would render offscreen instead, and a script would play in the
	// player's place.
	if (!StartSdl(nullptr) || !IsAtDisplay())
	{
		return "the display " + display + " can't be reached";
	}
	// If the driver is missing, SDL sends invalid requests to the X server. The default handler would end the program
	// before it can report the reason.
	const XErrorHandler handler = XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
	if (!CreateContext(inOptions))
	{
		return ReasonOfDriver();
	}
	XSetErrorHandler(handler);
	return {};
}

void SdlWindow::ReportDeviceFacts() const
{
	DeviceFacts& facts = Device::Facts();
	SDL_DisplayMode mode{};
	if (SDL_GetDesktopDisplayMode(0, &mode) == 0)
	{
		facts.ScreenWidth = mode.w;
		facts.ScreenHeight = mode.h;
	}
	SDL_GetDisplayDPI(0, nullptr, &facts.DotsPerInch, nullptr);
	const auto ask = [](GLenum inWhat) { return std::string(reinterpret_cast<const char*>(glGetString(inWhat))); };
	facts.GraphicsVendor = ask(GL_VENDOR);
	facts.GraphicsName = ask(GL_RENDERER);
	facts.GraphicsVersion = ask(GL_VERSION);
	facts.UsesSoftwareRenderer = UsesSoftwareRenderer();
}

void SdlWindow::FollowSize()
{
	int width = 0;
	int height = 0;
	SDL_GL_GetDrawableSize(m_Window, &width, &height);
	m_Device->Resize(width, height);
	Screen::SetResolution(width, height);
	SDL_DisplayMode mode{};
	SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(m_Window), 0), &mode);
	Screen::SetRefreshRate(m_IsOffscreen || UsesSoftwareRenderer() ? 0 : mode.refresh_rate);
}

void SdlWindow::Show()
{
	const int wait = RenderQuality::Current().HasVSync ? 1 : 0;
	if (SDL_GL_GetSwapInterval() != wait)
	{
		SDL_GL_SetSwapInterval(wait);
	}
	SDL_GL_SwapWindow(m_Window);
	if (!UsesSoftwareRenderer())
	{
		LimitQueue();
	}
	m_Placement->Step();
	// The window must also respond while a script provides the input.
	m_Input->HandleWindowEvents();
}

// Input lag: drivers queue two or three frames, and what the player does is only visible behind them. This leaves one
// in the queue, so that CPU and GPU still work at the same time.
void SdlWindow::LimitQueue()
{
	constexpr GLuint64 MAX_WAIT = 100'000'000; // nanoseconds
	// Without this, some drivers would wait for a free buffer only when the next frame is finished.
	glBindFramebuffer(GL_FRAMEBUFFER, 0);
	glClear(GL_COLOR_BUFFER_BIT);
	const GLsync last = std::exchange(m_LastFrame, glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
	if (last != nullptr)
	{
		glClientWaitSync(last, GL_SYNC_FLUSH_COMMANDS_BIT, MAX_WAIT);
		glDeleteSync(last);
	}
}

bool SdlWindow::CreateContext(const WindowOptions& inOptions)
{
	SDL_ClearError(); // otherwise an old, unrelated error might be reported
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
	SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
	SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
	SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
	// After the attributes: by them SDL chooses which library of the driver to load, and keeps that one.
	SDL_GL_LoadLibrary(nullptr);
	constexpr Uint32 FLAGS = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
	m_IsOffscreen = std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
	m_Placement.reset();
	// Offscreen, the image has the requested size, whatever display there is.
	m_Window = m_IsOffscreen ? SDL_CreateWindow("", 0, 0, inOptions.Width, inOptions.Height, FLAGS)
	                         : m_Placement.emplace(inOptions, FLAGS).Get();
	m_Context = m_Window != nullptr ? SDL_GL_CreateContext(m_Window) : nullptr;
	return m_Context != nullptr;
}

} // namespace

} // namespace engine

extern "C" const std::size_t WINDOW_LIBRARY_ABI;
const std::size_t WINDOW_LIBRARY_ABI = engine::ABI_HASH;

extern "C" engine::WindowLibrary* OpenWindowLibrary(const engine::WindowOptions& inOptions, std::string& outProblem)
{
	auto window = std::make_unique<engine::SdlWindow>();
	outProblem = window->Open(inOptions);
	return outProblem.empty() ? window.release() : nullptr;
}

extern "C" engine::AudioDevice* OpenSoundRecorder(const std::string& inFolder)
{
	return new engine::SoundRecorder(inFolder);
}
