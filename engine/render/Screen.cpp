#include "engine/render/Screen.h"

namespace engine
{

Event<> Screen::OnResized;

namespace
{

struct ScreenState
{
	int Width = 1280;
	int Height = 720;
	float DotsPerInch = 96.0f;
	bool IsFullScreen = false;
};

ScreenState g_Screen;

void Resize(int inWidth, int inHeight)
{
	if (inWidth > 0 && inHeight > 0 && (inWidth != g_Screen.Width || inHeight != g_Screen.Height))
	{
		g_Screen.Width = inWidth;
		g_Screen.Height = inHeight;
		Screen::OnResized();
	}
}

} // namespace

int Screen::Width()
{
	return g_Screen.Width;
}

int Screen::Height()
{
	return g_Screen.Height;
}

float Screen::Aspect()
{
	return static_cast<float>(g_Screen.Width) / static_cast<float>(g_Screen.Height);
}

float Screen::DotsPerInch()
{
	return g_Screen.DotsPerInch;
}

bool Screen::IsFullScreen()
{
	return g_Screen.IsFullScreen;
}

void Screen::SetResolution(int inWidth, int inHeight, bool inIsFullScreen)
{
	g_Screen.IsFullScreen = inIsFullScreen;
	Resize(inWidth, inHeight);
}

void Screen::SetDisplay(int inWidth, int inHeight, float inDotsPerInch)
{
	g_Screen.DotsPerInch = inDotsPerInch;
	Resize(inWidth, inHeight);
}

} // namespace engine
