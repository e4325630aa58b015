#include "engine/render/Screen.h"

namespace engine
{

Event<> Screen::OnResized;

namespace
{

int g_Width = 1280;
int g_Height = 720;
int g_WindowWidth = g_Width;
int g_WindowHeight = g_Height;

} // namespace

int Screen::Width()
{
	return g_Width;
}

int Screen::Height()
{
	return g_Height;
}

float Screen::Aspect()
{
	return static_cast<float>(g_Width) / static_cast<float>(g_Height);
}

void Screen::SetResolution(int inWidth, int inHeight)
{
	if (inWidth > 0 && inHeight > 0 && (inWidth != g_Width || inHeight != g_Height))
	{
		g_Width = inWidth;
		g_Height = inHeight;
		OnResized();
	}
}

void Screen::FollowWindow(int inWidth, int inHeight)
{
	g_WindowWidth = inWidth;
	g_WindowHeight = inHeight;
	SetResolution(inWidth, inHeight);
}

void Screen::RestoreResolution()
{
	SetResolution(g_WindowWidth, g_WindowHeight);
}

} // namespace engine
