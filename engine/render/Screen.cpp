#include "engine/render/Screen.h"

namespace engine
{

Event<> Screen::OnResized;

namespace
{

int g_Width = 1280;
int g_Height = 720;
int g_RenderWidth = g_Width;
int g_RenderHeight = g_Height;
int g_RefreshRate = 0;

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
		SetRenderResolution(inWidth, inHeight);
		OnResized();
	}
}

int Screen::RefreshRate()
{
	return g_RefreshRate;
}

void Screen::SetRefreshRate(int inRate)
{
	g_RefreshRate = inRate;
}

int Screen::RenderWidth()
{
	return g_RenderWidth;
}

int Screen::RenderHeight()
{
	return g_RenderHeight;
}

void Screen::SetRenderResolution(int inWidth, int inHeight)
{
	g_RenderWidth = inWidth;
	g_RenderHeight = inHeight;
}

} // namespace engine
