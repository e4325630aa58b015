#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"

namespace engine
{

// The picture that the player sees, in pixels; what the display could show stands in DeviceFacts. On a server it has
// the size of a small window, so that everything that asks gets a sound answer.
class Screen
{
public:
	static int Width();
	static int Height();
	static float Aspect();

	// How large the picture is drawn; a window or display of another size shows it scaled. The same size again is no
	// change.
	static void SetResolution(int inWidth, int inHeight);
	static Event<> OnResized;

	// The window tells its size, now and at every change; the picture gets it as well.
	static void FollowWindow(int inWidth, int inHeight);
	// Back to the window's size.
	static void RestoreResolution();
};

} // namespace engine
