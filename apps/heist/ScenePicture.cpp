#include "apps/heist/Options.h"
#include "apps/heist/Roles.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Window.h"

#include <algorithm>
#include <cstdio>
#include <vector>

int DrawScenePicture(const Options& inOptions)
{
	inOptions.RefuseOthers({"scene", "screenshot", "at", "width", "height", "low"});
	engine::Log::SetProcessName("picture");
	if (inOptions.Has("low"))
	{
		engine::RenderQuality::Current() = engine::RenderQuality::Low();
	}
	engine::WindowOptions window;
	window.Width = static_cast<int>(inOptions.Number("width", 1280));
	window.Height = static_cast<int>(inOptions.Number("height", 720));
	window.IsOffscreen = true;
	if (!engine::Window::Open(window))
	{
		return 1;
	}
	engine::Scenes::Load(inOptions.Text("scene"));
	std::vector<double> milliseconds;
	const double end = inOptions.Number("at", 1.0);
	while (engine::Time::Now() < end)
	{
		engine::Frame::Run(1.0 / 30.0);
		milliseconds.push_back(engine::DrawDevice::Current()->Statistics().Milliseconds);
	}
	const engine::DrawStatistics& cost = engine::DrawDevice::Current()->Statistics();
	std::sort(milliseconds.begin(), milliseconds.end());
	std::printf("%d draw calls, %d triangles, half of the frames within %.2f ms, the longest %.2f ms\n", cost.DrawCalls,
	            cost.Triangles, milliseconds[milliseconds.size() / 2], milliseconds.back());
	const bool isSaved = engine::DrawDevice::Current()->SaveScreenshot(inOptions.Text("screenshot", "picture.png"));
	engine::Scenes::Clear();
	engine::Window::Close();
	return isSaved ? 0 : 1;
}
