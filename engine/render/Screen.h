#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"

namespace engine
{

// Size of the window's content in pixels; the display modes are in DeviceFacts. On a server it is that of a small
// window, so that callers always get a valid size.
class Screen
{
public:
	static int Width();
	static int Height();
	static float Aspect();

	// Called by the window, at first and after every change. Cameras render in this size, too, until another one is
	// set. Setting the same size again changes nothing and raises no event.
	static void SetResolution(int inWidth, int inHeight);
	static Event<> OnResized;

	// Refreshes per second of the display on which the window is. 0 if they are unknown, or if presenting a frame
	// doesn't wait for them.
	static int RefreshRate();
	static void SetRefreshRate(int inRate);

	// Resolution in which cameras render. Their image is scaled to the screen's size before the user interface is
	// drawn, which stays sharp.
	static int RenderWidth();
	static int RenderHeight();
	static void SetRenderResolution(int inWidth, int inHeight);
};

} // namespace engine
