#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"

namespace engine
{

// The picture that the player sees, in pixels. On a server it has the size of a small window, so that everything that
// asks gets a sound answer.
class Screen
{
public:
	static int Width();
	static int Height();
	static float Aspect();
	static float DotsPerInch();

	// How large the picture is drawn; a window or display of another size shows it scaled. The same size again is no
	// change.
	static void SetResolution(int inWidth, int inHeight, bool inIsFullScreen = false);
	static bool IsFullScreen();
	static Event<> OnResized;

	// For the device: what the display gives.
	static void SetDisplay(int inWidth, int inHeight, float inDotsPerInch);
};

} // namespace engine
