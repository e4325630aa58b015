#pragma once

#include "engine/core/Event.h"

#include <string>

namespace engine
{

class AudioDevice;

struct WindowOptions
{
	std::string Title = "Heist";
	int Width = 1280;
	int Height = 720;
	// The size then applies once the player leaves full screen.
	bool IsFullScreen = false;
	// Renders without a window and plays no sound, even if there is a display.
	bool IsOffscreen = false;
	// Shader precompilation: compiles the shaders of data/Settings/Surfaces.txt, one per frame from the start.
	// Otherwise a match would stutter whenever a surface is first seen.
	bool PrecompilesShaders = false;
};

// The player's window with rendering, sound, keyboard, gamepad and touch. Implemented in a shared library, which is
// loaded when the first window opens; a server never needs it.
class Window
{
public:
	// Opens a window on the display that the environment names. If it names none, uses any display that SDL finds, such
	// as a console, or renders offscreen. Returns false and logs an error if the named display cannot be used or
	// nothing can render. With software rendering, the quality starts low.
	static bool Open(const WindowOptions& inOptions);
	// Why the last Open() failed, as a message for the user.
	static const std::string& Problem();
	// The display that the environment names, whether it exists or not. Empty if it names none.
	static std::string DisplayName();
	static void Close();
	static bool IsOpen();
	// Whether there is no visible window. Frames can still be saved with DrawDevice::SaveScreenshot.
	static bool IsOffscreen();
	// Raised when the player switches to full screen (true) or back to a window.
	static Event<bool> OnFullScreenChanged;
	// Keeps the display from going to sleep. Calls nest: each true needs a false.
	static void SetKeepsAwake(bool inKeepsAwake);
	// Records what the local player hears into files, one per kind of sound, such as FOLDER/weapons.wav. Needs neither
	// a window nor a sound card, and follows game time. The folder must exist.
	static void RecordSound(const std::string& inFolder);
};

// Interface of the window library. Its entry points are the functions `OpenWindowLibrary` and `OpenSoundRecorder`.
class WindowLibrary
{
public:
	virtual ~WindowLibrary() = default;
	virtual bool IsOffscreen() const = 0;
	virtual void SetKeepsAwake(bool inKeepsAwake) = 0;
};

// Returns nullptr and the reason if nothing can render.
using OpenWindowLibraryFunction = WindowLibrary* (*)(const WindowOptions& inOptions, std::string& outProblem);
using OpenSoundRecorderFunction = AudioDevice* (*)(const std::string& inFolder);

} // namespace engine
