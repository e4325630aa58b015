#include "engine/window/GlDrawDevice.h"

#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasGeometry.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/render/TrailRenderer.h"
#include "engine/window/GlbFile.h"
#include "engine/window/PngFile.h"
#include "engine/window/ShaderCache.h"
#include "engine/window/TextureCache.h"

#include <algorithm>
#include <utility>

namespace engine
{

GlDrawDevice::GlDrawDevice(const WindowOptions& inOptions, bool inIsOffscreen, std::function<void()> inShow)
    : m_IsOffscreen(inIsOffscreen), m_PreparesSurfaces(inOptions.PrecompilesShaders), m_Show(std::move(inShow))
{
	glFrontFace(GL_CW);
	glCullFace(GL_BACK);
	glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
	glPixelStorei(GL_PACK_ALIGNMENT, 1);
	// The image is already gamma-encoded. Some drivers would take it for linear and brighten it in the window.
	if (epoxy_has_gl_extension("GL_EXT_sRGB_write_control"))
	{
		glDisable(GL_FRAMEBUFFER_SRGB_EXT);
	}
}

GlDrawDevice::~GlDrawDevice()
{
	ShaderCache::Clear();
}

void GlDrawDevice::Resize(int inWidth, int inHeight)
{
	m_DisplayWidth = inWidth;
	m_DisplayHeight = inHeight;
}

void GlDrawDevice::DrawFrame()
{
	const double start = Time::Real();
	m_Counting = {};
	m_Timer.Begin();
	if (m_PreparesSurfaces)
	{
		ShaderCache::PrecompileNext();
	}
	TrailRenderer::FollowAll();
	const RenderQuality& quality = RenderQuality::Current();
	const PostProcessingProfile* profile = quality.HasEffects ? PostProcessing::ProfileOfScreen() : nullptr;
	const int width = Screen::RenderWidth();
	const int height = Screen::RenderHeight();
	const bool isScaled = width != Screen::Width() || height != Screen::Height();
	if (const std::array measured{width, height, quality.Antialiasing}; std::exchange(m_Measured, measured) != measured)
	{
		m_OcclusionBudget.Reset();
	}
	// Renders into the default framebuffer if there is no post-processing, antialiasing or scaling.
	const bool isDirect = m_IsOffscreen && profile == nullptr && quality.Antialiasing <= 1 && !isScaled &&
	                      width == m_DisplayWidth && height == m_DisplayHeight;
	if (!isDirect)
	{
		m_PostProcess.Begin(width, height, quality.Antialiasing);
	}
	const GLuint scene = isDirect ? 0 : m_PostProcess.SceneFramebuffer();
	const auto onScreen = [](const Camera* inCamera) { return inCamera->TargetTexture() == nullptr; };
	const auto first = std::find_if(Camera::All().begin(), Camera::All().end(), onScreen);
	if (first != Camera::All().end())
	{
		m_Shadow.Draw(**first, FindSun(RenderSettings::Current()), m_Counting);
	}
	else
	{
		glBindFramebuffer(GL_FRAMEBUFFER, scene);
		glClearColor(0.0f, 0.0f, 0.0f, 0.0f);
		glClear(GL_COLOR_BUFFER_BIT);
	}
	for (std::size_t i = 0; i < Camera::All().size(); ++i)
	{
		Camera& camera = *Camera::All()[i];
		if (camera.TargetTexture() != nullptr)
		{
			if (m_Frame % std::max(camera.Interval(), 1) == 0)
			{
				DrawCamera(camera);
			}
			continue;
		}
		// Some cameras exist only for their post-processing.
		if (camera.LayerMask() != 0 || camera.Clear() != Camera::ClearMode::Nothing)
		{
			DrawInto(camera, scene);
		}
	}
	++m_Frame;
	m_Finished = isDirect ? 0 : m_PostProcess.Finish(profile, m_Counting);
	m_FinishedWidth = Screen::Width();
	m_FinishedHeight = Screen::Height();
	if (isScaled)
	{
		m_Finished = m_PostProcess.Scale(m_FinishedWidth, m_FinishedHeight, m_Counting);
	}
	DrawScreens(m_Finished);
	m_Timer.End();
	ShowPicture();
	m_Counting.Milliseconds = (Time::Real() - start) * 1000.0;
	m_Counting.GpuMilliseconds = m_Timer.Milliseconds();
	m_OcclusionBudget.HandleFrame(m_Counting.GpuMilliseconds / 1000.0, Frame::Interval());
	m_Statistics = m_Counting;
}

void GlDrawDevice::DrawCamera(Camera& inCamera)
{
	if (inCamera.TargetTexture() != nullptr)
	{
		DrawInto(inCamera, TextureCache::FindFramebuffer(*inCamera.TargetTexture()));
		TextureCache::FinishRenderTarget(*inCamera.TargetTexture());
	}
}

void GlDrawDevice::DrawInto(Camera& inCamera, GLuint inFramebuffer)
{
	if (m_ViewsInUse == m_Views.size())
	{
		m_Views.push_back(std::make_unique<SceneView>());
	}
	SceneView& view = *m_Views[m_ViewsInUse];
	++m_ViewsInUse;
	view.Gather(inCamera, m_Shadow);
	--m_ViewsInUse;
	const RenderTexture* target = inCamera.TargetTexture().get();
	const auto columns = static_cast<float>(target != nullptr ? target->Width() : Screen::RenderWidth());
	const auto rows = static_cast<float>(target != nullptr ? target->Height() : Screen::RenderHeight());
	const Rect& part = inCamera.Viewport();
	glBindFramebuffer(GL_FRAMEBUFFER, inFramebuffer);
	const auto left = static_cast<GLint>(part.X * columns);
	const auto bottom = static_cast<GLint>(part.Y * rows);
	const auto width = static_cast<GLsizei>(part.Width * columns);
	const auto height = static_cast<GLsizei>(part.Height * rows);
	glViewport(left, bottom, width, height);
	// glClear ignores the viewport.
	glEnable(GL_SCISSOR_TEST);
	glScissor(left, bottom, width, height);
	const bool isOccluded = HasOcclusion() && target == nullptr && inFramebuffer != 0 &&
	                        inCamera.Clear() == Camera::ClearMode::Sky && width == Screen::RenderWidth() &&
	                        height == Screen::RenderHeight();
	view.Draw(inCamera, m_Shadow, isOccluded ? &m_PostProcess : nullptr, m_Counting);
	DrawWorldCanvases(inCamera, view.Block().ViewProjection);
	glDisable(GL_SCISSOR_TEST);
}

bool GlDrawDevice::HasOcclusion() const
{
	const RenderQuality& quality = RenderQuality::Current();
	// With a software renderer, only developers choose a quality that has it, for pictures.
	return quality.HasOcclusion && (!quality.SavesOcclusion || m_OcclusionBudget.HasTime() || UsesSoftwareRenderer());
}

void GlDrawDevice::DrawWorldCanvases(const Camera& inCamera, const Matrix4& inViewProjection)
{
	// On the finished picture, nameplates are sharp, but their slanted edges aren't antialiased.
	const bool isFinishedSharper = inCamera.TargetTexture() == nullptr && RenderQuality::Current().Antialiasing <= 1;
	// The parts of a canvas are coplanar and must not hide each other.
	glDepthMask(GL_FALSE);
	for (const CanvasGeometry* canvas : m_Canvases)
	{
		if (!canvas->IsInWorld || (inCamera.LayerMask() >> canvas->Layer & 1) == 0)
		{
			continue;
		}
		if (canvas->IsInFront && isFinishedSharper)
		{
			m_InFront.emplace_back(canvas, inViewProjection);
			continue;
		}
		canvas->IsInFront ? glDisable(GL_DEPTH_TEST) : glEnable(GL_DEPTH_TEST);
		m_CanvasRenderer.Draw(*canvas, inViewProjection, m_Counting);
	}
	glEnable(GL_DEPTH_TEST);
}

void GlDrawDevice::DrawCanvas(const CanvasGeometry& inGeometry)
{
	m_Canvases.push_back(&inGeometry);
}

void GlDrawDevice::DrawScreens(GLuint inFramebuffer)
{
	glBindFramebuffer(GL_FRAMEBUFFER, inFramebuffer);
	glViewport(0, 0, m_FinishedWidth, m_FinishedHeight);
	glDisable(GL_DEPTH_TEST);
	for (const auto& [canvas, viewProjection] : m_InFront)
	{
		m_CanvasRenderer.Draw(*canvas, viewProjection, m_Counting);
	}
	m_InFront.clear();
	// From pixels to clip space, -1 to 1.
	Matrix4 toPicture;
	toPicture.M[0] = 2.0f / static_cast<float>(m_FinishedWidth);
	toPicture.M[5] = 2.0f / static_cast<float>(m_FinishedHeight);
	toPicture.M[12] = -1.0f;
	toPicture.M[13] = -1.0f;
	for (const CanvasGeometry* canvas : m_Canvases)
	{
		if (!canvas->IsInWorld)
		{
			m_CanvasRenderer.Draw(*canvas, toPicture, m_Counting);
		}
	}
	m_Canvases.clear();
}

void GlDrawDevice::ShowPicture()
{
	if (m_Finished != 0 && !m_IsOffscreen)
	{
		m_PostProcess.Show(m_DisplayWidth, m_DisplayHeight, m_Counting);
	}
	if (m_IsOffscreen)
	{
		// Does not wait for the GPU: reading the frame does, and meanwhile the next frame can be computed.
		glFlush();
		return;
	}
	m_Show();
}

std::shared_ptr<Font> GlDrawDevice::OpenFont(const std::string& inName, int inPixels)
{
	return m_Fonts.Open(inName, inPixels);
}

void GlDrawDevice::ReadModel(const std::string& inFile, Mesh& outMesh)
{
	GlbFile::Read(inFile, outMesh);
}

std::vector<std::uint8_t> GlDrawDevice::ReadFramebuffer()
{
	std::vector<std::uint8_t> pixels(static_cast<std::size_t>(m_FinishedWidth) * m_FinishedHeight * 4);
	glBindFramebuffer(GL_FRAMEBUFFER, m_Finished);
	glReadPixels(0, 0, m_FinishedWidth, m_FinishedHeight, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
	// The alpha channel holds the bloom strength.
	for (std::size_t i = 3; i < pixels.size(); i += 4)
	{
		pixels[i] = 255;
	}
	return pixels;
}

bool GlDrawDevice::SaveScreenshot(const std::string& inFile)
{
	return PngFile::Write(inFile, m_FinishedWidth, m_FinishedHeight, ReadFramebuffer());
}

} // namespace engine
