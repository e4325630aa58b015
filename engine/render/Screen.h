#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"

namespace engine
{

// Size of the rendered image in pixels; the display modes are in DeviceFacts. On a server it is that of a small window,
// so that callers always get a valid size.
class Screen
{
public:
	static int Width();
	static int Height();
	static float Aspect();

	// Sets the render resolution; a window or display of another size shows the image scaled. Setting the same size
	// again raises no event.
	static void SetResolution(int inWidth, int inHeight);
	static Event<> OnResized;

	// Called by the window with its size, at first and after every change. Also sets the resolution.
	static void FollowWindow(int inWidth, int inHeight);
	// Resets the resolution to the window's size.
	static void RestoreResolution();
};

} // namespace engine
