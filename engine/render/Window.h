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
	// The size is then what the player gets when he goes back to a frame.
	bool IsFullScreen = false;
	// Draws without a window and makes no sound, also where there is a display.
	bool IsOffscreen = false;
	// Compiles the programs of data/Settings/Surfaces.txt, one a frame from the start on: a match needs them, and would
	// halt at the first sight of each surface.
	bool PrecompilesShaders = false;
};

// The player's window with its devices: picture, sound, keys, touch. All of it is in a library of its own, which is
// loaded when the first window opens; a server never needs it.
class Window
{
public:
	// Where the environment names no display it draws offscreen. False, and a logged error, when the one that is named
	// can't be used, or not even that works. Where the processor has to draw, the quality begins as low.
	static bool Open(const WindowOptions& inOptions);
	// Why the last one did not open, in words for whoever has started the program.
	static const std::string& Problem();
	// That of the environment, be it there or not. Empty where nobody sits before one.
	static std::string DisplayName();
	static void Close();
	static bool IsOpen();
	// Nobody can see the picture but through DrawDevice::SaveScreenshot.
	static bool IsOffscreen();
	// The player has made it fill the display, or has put it back into a frame.
	static Event<bool> OnFullScreenChanged;
	// The screen stays on though nobody touches anything. Each call that asks for it needs one that does not.
	static void SetKeepsAwake(bool inKeepsAwake);
	// What its player hears goes into files, one for each kind of sound, such as FOLDER/weapons.wav. It needs no
	// window, nor a sound card, and follows the game's own time. The folder must be there.
	static void RecordSound(const std::string& inFolder);
};

// What the library offers. Its entries are the functions `OpenWindowLibrary` and `OpenSoundRecorder`.
class WindowLibrary
{
public:
	virtual ~WindowLibrary() = default;
	virtual bool IsOffscreen() const = 0;
	virtual void SetKeepsAwake(bool inKeepsAwake) = 0;
};

// None, and the reason, when there is no way to draw.
using OpenWindowLibraryFunction = WindowLibrary* (*)(const WindowOptions& inOptions, std::string& outProblem);
using OpenSoundRecorderFunction = AudioDevice* (*)(const std::string& inFolder);

} // namespace engine
