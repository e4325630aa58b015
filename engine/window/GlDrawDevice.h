#pragma once

#include "engine/render/DrawDevice.h"
#include "engine/render/OcclusionBudget.h"
#include "engine/render/Window.h"
#include "engine/window/FontCache.h"
#include "engine/window/GlCanvasRenderer.h"
#include "engine/window/GpuTimer.h"
#include "engine/window/PostProcessChain.h"
#include "engine/window/SceneView.h"
#include "engine/window/ShadowMap.h"

#include <array>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine
{

// Renders with OpenGL ES 3.0. The context must be current during the device's whole lifetime.
class GlDrawDevice final : public DrawDevice
{
public:
	// inShow presents the finished frame; it is not called offscreen.
	GlDrawDevice(const WindowOptions& inOptions, bool inIsOffscreen, std::function<void()> inShow);
	~GlDrawDevice() override;

	void Resize(int inWidth, int inHeight);

	void DrawFrame() override;
	void PresentAgain() override { ShowPicture(); }
	void DrawCamera(Camera& inCamera) override;
	void DrawCanvas(const CanvasGeometry& inGeometry) override;
	std::shared_ptr<Font> OpenFont(const std::string& inName, int inPixels) override;
	void ReadModel(const std::string& inFile, Mesh& outMesh) override;
	std::vector<std::uint8_t> ReadFramebuffer() override;
	bool SaveScreenshot(const std::string& inFile) override;
	const DrawStatistics& Statistics() const override { return m_Statistics; }

private:
	void DrawInto(Camera& inCamera, GLuint inFramebuffer);
	bool HasOcclusion() const;
	void DrawWorldCanvases(const Camera& inCamera, const Matrix4& inViewProjection);
	void DrawScreens(GLuint inFramebuffer);
	void ShowPicture();

	bool m_IsOffscreen;
	bool m_PreparesSurfaces;
	std::function<void()> m_Show;
	int m_DisplayWidth = 0; // in pixels
	int m_DisplayHeight = 0;
	int m_Frame = 0;
	GpuTimer m_Timer;
	OcclusionBudget m_OcclusionBudget;
	std::array<int, 3> m_Measured{}; // width, height and samples of the picture for which the budget holds
	DrawStatistics m_Statistics;
	DrawStatistics m_Counting;                       // of the current frame
	std::vector<std::unique_ptr<SceneView>> m_Views; // one per camera being rendered, which can nest
	std::size_t m_ViewsInUse = 0;
	ShadowMap m_Shadow;
	PostProcessChain m_PostProcess;
	GlCanvasRenderer m_CanvasRenderer;
	FontCache m_Fonts;
	std::vector<const CanvasGeometry*> m_Canvases;
	std::vector<std::pair<const CanvasGeometry*, Matrix4>> m_InFront; // for the finished picture, with view projections
	GLuint m_Finished = 0;                                            // framebuffer of the last frame
	int m_FinishedWidth = 0;
	int m_FinishedHeight = 0;
};

} // namespace engine
