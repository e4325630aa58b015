#include "engine/window/PostProcessChain.h"

#include "engine/maths/Matrix4.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/PostProcessing.h"
#include "engine/window/ShaderSource.h"

#include <algorithm>

namespace engine
{

namespace
{

constexpr int GLOW_SHRINK = 4;

void AttachStorage(GLuint inBuffer, GLenum inFormat, GLenum inPlace, int inSamples, int inWidth, int inHeight)
{
	glBindRenderbuffer(GL_RENDERBUFFER, inBuffer);
	glRenderbufferStorageMultisample(GL_RENDERBUFFER, inSamples, inFormat, inWidth, inHeight);
	glFramebufferRenderbuffer(GL_FRAMEBUFFER, inPlace, GL_RENDERBUFFER, inBuffer);
}

} // namespace

void PostProcessChain::Target::Resize(int inWidth, int inHeight, bool inIsDepth)
{
	Width = inWidth;
	Height = inHeight;
	glActiveTexture(GL_TEXTURE0);
	glBindTexture(GL_TEXTURE_2D, Texture.Name());
	inIsDepth ? glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH24_STENCIL8, inWidth, inHeight, 0, GL_DEPTH_STENCIL,
	                         GL_UNSIGNED_INT_24_8, nullptr)
	          : glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, inWidth, inHeight, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, inIsDepth ? GL_NEAREST : GL_LINEAR);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, inIsDepth ? GL_NEAREST : GL_LINEAR);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
	glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer.Name());
	glFramebufferTexture2D(GL_FRAMEBUFFER, inIsDepth ? GL_DEPTH_STENCIL_ATTACHMENT : GL_COLOR_ATTACHMENT0,
	                       GL_TEXTURE_2D, Texture.Name(), 0);
}

void PostProcessChain::Begin(int inWidth, int inHeight, int inSamples)
{
	GLint most = 1;
	glGetIntegerv(GL_MAX_SAMPLES, &most);
	const int samples = std::min(inSamples, most);
	if (inWidth == m_Scene.Width && inHeight == m_Scene.Height && samples == m_Samples)
	{
		return;
	}
	m_Samples = samples;
	m_Scene.Resize(inWidth, inHeight);
	AttachStorage(m_Depth.Name(), GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT, 0, inWidth, inHeight);
	m_Graded.Resize(inWidth, inHeight);
	for (Target& glow : m_Glow)
	{
		glow.Resize(inWidth / GLOW_SHRINK, inHeight / GLOW_SHRINK);
	}
	if (samples > 1)
	{
		glBindFramebuffer(GL_FRAMEBUFFER, m_SampledBuffer.Name());
		AttachStorage(m_SampledColor.Name(), GL_RGBA8, GL_COLOR_ATTACHMENT0, samples, inWidth, inHeight);
		AttachStorage(m_SampledDepth.Name(), GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT, samples, inWidth,
		              inHeight);
	}
}

void PostProcessChain::Pass(const GlProgram& inProgram, const Target& inFrom, const Target& inTo,
                            const std::array<float, 8>& inValues, DrawStatistics& ioStatistics) const
{
	inProgram.Use();
	glUniform4fv(inProgram.Uniform("u_Extra"), 2, inValues.data());
	Draw(inFrom, inTo.Framebuffer.Name(), inTo.Width, inTo.Height, ioStatistics);
}

void PostProcessChain::Draw(const Target& inFrom, GLuint inTo, int inWidth, int inHeight, DrawStatistics& ioStatistics,
                            bool inMultiplies) const
{
	glBindFramebuffer(GL_FRAMEBUFFER, inTo);
	glViewport(0, 0, inWidth, inHeight);
	inMultiplies ? glEnable(GL_BLEND) : glDisable(GL_BLEND);
	glBlendFuncSeparate(GL_ZERO, GL_SRC_COLOR, GL_ZERO, GL_ONE); // alpha is the bloom strength
	glDisable(GL_DEPTH_TEST);
	glDisable(GL_CULL_FACE);
	glBindVertexArray(m_NoVertices.Name());
	glActiveTexture(GL_TEXTURE0 + MAIN_TEXTURE_UNIT);
	glBindTexture(GL_TEXTURE_2D, inFrom.Texture.Name());
	glDrawArrays(GL_TRIANGLES, 0, 3);
	++ioStatistics.DrawCalls;
}

Vector2 PostProcessChain::Occlude(const Matrix4& inProjection, DrawStatistics& ioStatistics)
{
	const int width = m_Scene.Width;
	const int height = m_Scene.Height;
	if (m_OcclusionProgram == nullptr)
	{
		m_OcclusionProgram =
		    std::make_unique<GlProgram>(ShaderSource::FULLSCREEN_VERTEX, ShaderSource::OCCLUSION_FRAGMENT);
		m_SmoothProgram =
		    std::make_unique<GlProgram>(ShaderSource::FULLSCREEN_VERTEX, ShaderSource::SMOOTH_OCCLUSION_FRAGMENT);
	}
	if (m_DepthCopy.Width != width || m_DepthCopy.Height != height)
	{
		m_DepthCopy.Resize(width, height, true);
		for (Target& occlusion : m_Occlusion)
		{
			occlusion.Resize((width + 1) / 2, (height + 1) / 2);
		}
	}
	glBindFramebuffer(GL_READ_FRAMEBUFFER, SceneFramebuffer());
	glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_DepthCopy.Framebuffer.Name());
	glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
	// In clip space, w is the distance and z = factor * distance + offset.
	const float factor = inProjection.M[10] * inProjection.M[11];
	const float offset = inProjection.M[14];
	const Vector2 toNearness = {2.0f / offset, (-1.0f - factor) / offset};
	Pass(*m_OcclusionProgram, m_DepthCopy, m_Occlusion[0],
	     {toNearness.X, toNearness.Y, inProjection.M[0] * 0.5f, inProjection.M[5] * 0.5f}, ioStatistics);
	Pass(*m_SmoothProgram, m_Occlusion[0], m_Occlusion[1], {}, ioStatistics);
	UseCopyProgram();
	Draw(m_Occlusion[1], SceneFramebuffer(), width, height, ioStatistics, true);
	glEnable(GL_DEPTH_TEST);
	glActiveTexture(GL_TEXTURE0 + SECOND_TEXTURE_UNIT);
	glBindTexture(GL_TEXTURE_2D, m_DepthCopy.Texture.Name());
	return toNearness;
}

GLuint PostProcessChain::Finish(const PostProcessingProfile* inProfile, DrawStatistics& ioStatistics)
{
	if (m_Samples > 1)
	{
		glBindFramebuffer(GL_READ_FRAMEBUFFER, m_SampledBuffer.Name());
		glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_Scene.Framebuffer.Name());
		glBlitFramebuffer(0, 0, m_Scene.Width, m_Scene.Height, 0, 0, m_Scene.Width, m_Scene.Height, GL_COLOR_BUFFER_BIT,
		                  GL_NEAREST);
	}
	m_Finished = inProfile != nullptr ? &m_Graded : &m_Scene;
	if (inProfile == nullptr)
	{
		return m_Scene.Framebuffer.Name();
	}
	if (m_GlowProgram == nullptr)
	{
		m_GlowProgram =
		    std::make_unique<GlProgram>(ShaderSource::FULLSCREEN_VERTEX, ShaderSource::BRIGHT_PASS_FRAGMENT);
		m_BlurProgram = std::make_unique<GlProgram>(ShaderSource::FULLSCREEN_VERTEX, ShaderSource::BLUR_FRAGMENT);
		m_GradeProgram = std::make_unique<GlProgram>(ShaderSource::FULLSCREEN_VERTEX, ShaderSource::GRADE_FRAGMENT);
	}
	Pass(*m_GlowProgram, m_Scene, m_Glow[0], {inProfile->BloomThreshold}, ioStatistics);
	for (const float step : {1.5f, 4.0f})
	{
		const float right = step / static_cast<float>(m_Glow[0].Width);
		const float up = step / static_cast<float>(m_Glow[0].Height);
		Pass(*m_BlurProgram, m_Glow[0], m_Glow[1], {right}, ioStatistics);
		Pass(*m_BlurProgram, m_Glow[1], m_Glow[0], {0.0f, up}, ioStatistics);
	}
	glActiveTexture(GL_TEXTURE0 + SECOND_TEXTURE_UNIT);
	glBindTexture(GL_TEXTURE_2D, m_Glow[0].Texture.Name());
	Pass(*m_GradeProgram, m_Scene, m_Graded,
	     {inProfile->Exposure, inProfile->Contrast, inProfile->Saturation, inProfile->BloomIntensity, inProfile->Tint.R,
	      inProfile->Tint.G, inProfile->Tint.B, inProfile->Vignette},
	     ioStatistics);
	return m_Graded.Framebuffer.Name();
}

void PostProcessChain::UseCopyProgram()
{
	if (m_CopyProgram == nullptr)
	{
		m_CopyProgram = std::make_unique<GlProgram>(ShaderSource::FULLSCREEN_VERTEX, ShaderSource::COPY_FRAGMENT);
	}
	m_CopyProgram->Use();
}

GLuint PostProcessChain::Scale(int inWidth, int inHeight, DrawStatistics& ioStatistics)
{
	if (m_Scaled.Width != inWidth || m_Scaled.Height != inHeight)
	{
		m_Scaled.Resize(inWidth, inHeight);
	}
	CopyFinished(m_Scaled.Framebuffer.Name(), inWidth, inHeight, ioStatistics);
	m_Finished = &m_Scaled;
	return m_Scaled.Framebuffer.Name();
}

void PostProcessChain::Show(int inWidth, int inHeight, DrawStatistics& ioStatistics)
{
	CopyFinished(0, inWidth, inHeight, ioStatistics);
}

void PostProcessChain::CopyFinished(GLuint inTo, int inWidth, int inHeight, DrawStatistics& ioStatistics)
{
	const Target& picture = *m_Finished;
	// In software rendering, blitting is cheaper. With a graphics card both cost the same, but blitting fails if the
	// driver's settings force multisampling on the window.
	if (UsesSoftwareRenderer())
	{
		glBindFramebuffer(GL_READ_FRAMEBUFFER, picture.Framebuffer.Name());
		glBindFramebuffer(GL_DRAW_FRAMEBUFFER, inTo);
		glBlitFramebuffer(0, 0, picture.Width, picture.Height, 0, 0, inWidth, inHeight, GL_COLOR_BUFFER_BIT, GL_LINEAR);
		return;
	}
	UseCopyProgram();
	Draw(picture, inTo, inWidth, inHeight, ioStatistics);
}

} // namespace engine
