/*
 * Times the engine's processor work for one UI frame, with a device that draws nothing in place of
 * a real one. The scene is loaded and its elements shown once, before the timed loop. Each pass
 * then hit-tests one fixed point, arranges the layout and passes the canvases to the device, which
 * keeps just a vertex count for the report.
 */
#include "engine/core/Scene.h"
#include "engine/render/CanvasGeometry.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Font.h"
#include "engine/render/Texture.h"
#include "engine/ui/CanvasBuilder.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace
{

class PlainFont final : public Font
{
public:
	// The same glyph for any character, so no font file is read.
	const Glyph& Find(char32_t) override { return m_Letter; }
	bool HasGlyph(char32_t) override { return true; }
	float Ascent() const override { return 20.0f; }
	float Descent() const override { return -5.0f; }
	float LineHeight() const override { return 25.0f; }

private:
	Glyph m_Letter{{0.0f, 0.0f, 10.0f, 20.0f}, {0.0f, 0.0f, 1.0f, 1.0f}, 12.0f, Texture::White()};
};

// Null device: accepts all draw calls and renders nothing.
class NoDevice final : public DrawDevice
{
public:
	void DrawFrame() override {}
	void PresentAgain() override {}
	void DrawCamera(Camera&) override {}
	// Assigns and does not add, so the value is the size of the canvas drawn last.
	void DrawCanvas(const CanvasGeometry& inGeometry) override { Vertices = inGeometry.Vertices.size(); }
	std::shared_ptr<Font> OpenFont(const std::string&, int) override { return m_Font; }
	void ReadModel(const std::string&, Mesh&) override {}
	std::vector<std::uint8_t> ReadFramebuffer() override { return {}; }
	bool SaveScreenshot(const std::string&) override { return false; }
	const DrawStatistics& Statistics() const override { return m_Statistics; }

	std::size_t Vertices = 0;

private:
	std::shared_ptr<Font> m_Font = std::make_shared<PlainFont>();
	DrawStatistics m_Statistics;
};

} // namespace

// CPU time per frame of a screen full of UI elements, without rendering: hit test of the pointer, layout and geometry.
static void BM_ScreenFrame(benchmark::State& ioState)
{
	NoDevice device;
	// Set before the scene loads, so that the device is already current when loading or layout
	// asks for it.
	DrawDevice::SetCurrent(&device);
	Scenes::Load("LobbyGUI");
	Scenes::ApplyPendingLoads();
	for (UiElement* element : FindComponents<UiElement>(true))
	{
		element->Show(true);
	}
	for (auto _ : ioState)
	{
		// The result is not used otherwise, and without DoNotOptimize the compiler could drop the
		// hit test.
		benchmark::DoNotOptimize(EventSystem::FindAt({400.0f, 300.0f}));
		Layout::ArrangeAll();
		CanvasBuilder::DrawAll(device);
	}
	ioState.counters["vertices"] = static_cast<double>(device.Vertices);
	// The scene is cleared while the device is still current, and the pointer is reset last
	// because the device is a local that ends with this function.
	Scenes::Clear();
	DrawDevice::SetCurrent(nullptr);
}
BENCHMARK(BM_ScreenFrame)->Unit(benchmark::kMicrosecond);
