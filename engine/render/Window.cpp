#include "engine/render/Window.h"

#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/Log.h"
#include "engine/render/AbiCheck.h"

#include <dlfcn.h>

#include <cstdlib>
#include <filesystem>
#include <memory>
#include <utility>

namespace engine
{

Event<bool> Window::OnFullScreenChanged;

namespace
{

// Only Close() destroys it. If the display itself is lost, the process exits while polling its events, and closing the
// window then would wait forever.
std::unique_ptr<WindowLibrary>& g_Library = *new std::unique_ptr<WindowLibrary>;

std::string g_Problem;

void Complain(std::string inProblem)
{
	g_Problem = std::move(inProblem);
	Log::Error(g_Problem);
}

// Returns nullptr and logs an error if the library cannot be used.
template <class Function>
Function FindEntry(const char* inName)
{
	std::error_code error;
	const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error);
	const std::string file = (program.parent_path() / "heist_window.so").string();
	// It is never unloaded: textures that outlive the window still point into it.
	void* library = ::dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
	if (library == nullptr)
	{
		Complain(std::string("The window library cannot be loaded: ") + ::dlerror());
		return nullptr;
	}
	const auto* classes = static_cast<const std::size_t*>(::dlsym(library, "WINDOW_LIBRARY_ABI"));
	if (classes == nullptr || *classes != ABI_HASH)
	{
		Complain("The window library is from another build than the program: " + file);
		return nullptr;
	}
	return reinterpret_cast<Function>(::dlsym(library, inName));
}

} // namespace

bool Window::Open(const WindowOptions& inOptions)
{
	static const auto open = FindEntry<OpenWindowLibraryFunction>("OpenWindowLibrary");
	if (g_Library == nullptr && open != nullptr)
	{
		std::string problem;
		g_Library.reset(open(inOptions, problem));
		if (g_Library == nullptr)
		{
			Complain("Can't start rendering: " + problem);
		}
	}
	return IsOpen();
}

const std::string& Window::Problem()
{
	return g_Problem;
}

std::string Window::DisplayName()
{
	const auto valueOf = [](const char* inVariable) {
		const char* value = std::getenv(inVariable);
		return std::string(value != nullptr ? value : "");
	};
	const std::string x = valueOf("DISPLAY");
	const std::string wayland = valueOf("WAYLAND_DISPLAY");
	return valueOf("SDL_VIDEODRIVER") == "offscreen" ? "" : x + (x.empty() || wayland.empty() ? "" : " or ") + wayland;
}

void Window::Close()
{
	g_Library.reset();
}

bool Window::IsOpen()
{
	return g_Library != nullptr;
}

bool Window::IsOffscreen()
{
	return g_Library != nullptr && g_Library->IsOffscreen();
}

void Window::RecordSound(const std::string& inFolder)
{
	if (const auto open = FindEntry<OpenSoundRecorderFunction>("OpenSoundRecorder"))
	{
		AudioOutput::SetDevice(std::unique_ptr<AudioDevice>(open(inFolder)));
	}
}

void Window::SetKeepsAwake(bool inKeepsAwake)
{
	static int askers = 0;
	askers += inKeepsAwake ? 1 : -1;
	if (g_Library != nullptr)
	{
		g_Library->SetKeepsAwake(askers > 0);
	}
}

} // namespace engine
