#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Window.h"
#include "game/settings/options/SettingsManager.h"
#include "game/settings/options/VideoSettings.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace
{

// A hall with eight characters at 1280 by 720, rendered in software at low quality.
void DrawHall(benchmark::State& ioState)
{
	WindowOptions options;
	options.IsOffscreen = true;
	if (!Window::Open(options))
	{
		ioState.SkipWithError("Rendering can't be started");
		return;
	}
	Settings::SettingsManager::Init();
	Settings::VideoSettings::m_Graphics.SetValue(Settings::BasicVideoQuality::Low);
	Settings::VideoSettings::UpdateGraphicsSettings();
	Scenes::Load("HarborBankSpots");
	Frame::Run(1.0 / 30.0);
	for (auto unused : ioState)
	{
		Frame::Run(1.0 / 30.0);
	}
	ioState.counters["DrawCalls"] = DrawDevice::Current()->Statistics().DrawCalls;
	ioState.counters["Triangles"] = DrawDevice::Current()->Statistics().Triangles;
	Scenes::Clear();
	Window::Close();
}

BENCHMARK(DrawHall)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
