#pragma once

#include "engine/window/GlObject.h"
#include "engine/window/GlProgram.h"

#include <array>
#include <memory>

namespace engine
{

struct DrawStatistics;
struct PostProcessingProfile;

// The way of the picture from the cameras to the window: drawn with several samples a pixel, made one, worked over,
// and stretched to the window. What the quality leaves out is left out here too.
class PostProcessChain
{
public:
	// Before the first camera of a frame.
	void Begin(int inWidth, int inHeight, int inSamples);
	GLuint SceneFramebuffer() const { return m_Samples > 1 ? m_SampledBuffer.Name() : m_Scene.Framebuffer.Name(); }
	// After the last camera. Without a profile the picture stays as it is. Screens are drawn into what it returns.
	GLuint Finish(const PostProcessingProfile* inProfile, DrawStatistics& ioStatistics);
	// Stretches the finished picture to the window, which has that size.
	void Show(int inWidth, int inHeight, DrawStatistics& ioStatistics);

private:
	struct Target
	{
		GlTexture Texture;
		GlFramebuffer Framebuffer;
		int Width = 0;
		int Height = 0;

		void Resize(int inWidth, int inHeight);
	};

	void Pass(const GlProgram& inProgram, const Target& inFrom, const Target& inTo,
	          const std::array<float, 8>& inValues, DrawStatistics& ioStatistics) const;
	// All over that framebuffer, by the program in use.
	void Draw(const Target& inFrom, GLuint inTo, int inWidth, int inHeight, DrawStatistics& ioStatistics) const;

	int m_Samples = 0;
	Target m_Scene;
	Target m_Graded;
	bool m_IsGraded = false; // the picture that was finished last
	std::array<Target, 2> m_Glow;
	GlRenderbuffer m_Depth;
	GlFramebuffer m_SampledBuffer;
	GlRenderbuffer m_SampledColor;
	GlRenderbuffer m_SampledDepth;
	GlVertexArray m_NoVertices;
	std::unique_ptr<GlProgram> m_GlowProgram;
	std::unique_ptr<GlProgram> m_BlurProgram;
	std::unique_ptr<GlProgram> m_GradeProgram;
	std::unique_ptr<GlProgram> m_ShowProgram;
};

} // namespace engine
