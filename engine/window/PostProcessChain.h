#pragma once

#include "engine/maths/Vector.h"
#include "engine/window/GlObject.h"
#include "engine/window/GlProgram.h"

#include <array>
#include <memory>

namespace engine
{

struct DrawStatistics;
struct Matrix4;
struct PostProcessingProfile;

// Post-processing: anti-aliasing by multisampling (MSAA), ambient occlusion (SSAO), bloom and colour grading, scaling
// to the window. Skips what the quality settings disable.
class PostProcessChain
{
public:
	// Call it before the first camera of a frame.
	void Begin(int inWidth, int inHeight, int inSamples);
	GLuint SceneFramebuffer() const { return m_Samples > 1 ? m_SampledBuffer.Name() : m_Scene.Framebuffer.Name(); }
	// Darkens corners and the ground below objects, for which lightmaps are too coarse. Call it after the opaque
	// objects of a camera that fills the frame. Leaves a copy of the depth buffer in SECOND_TEXTURE_UNIT, and returns
	// the factor and offset from depth to 1 / distance.
	Vector2 Occlude(const Matrix4& inProjection, DrawStatistics& ioStatistics);
	// Call it after the last camera. Applies the profile, if there is one, and returns the framebuffer for the user
	// interface.
	GLuint Finish(const PostProcessingProfile* inProfile, DrawStatistics& ioStatistics);
	// Scales the finished image to this size and returns its new framebuffer, for a user interface of full resolution.
	GLuint Scale(int inWidth, int inHeight, DrawStatistics& ioStatistics);
	// Scales the finished frame to the window, which has the given size.
	void Show(int inWidth, int inHeight, DrawStatistics& ioStatistics);

private:
	struct Target
	{
		GlTexture Texture;
		GlFramebuffer Framebuffer;
		int Width = 0;
		int Height = 0;

		void Resize(int inWidth, int inHeight, bool inIsDepth = false);
	};

	void Pass(const GlProgram& inProgram, const Target& inFrom, const Target& inTo,
	          const std::array<float, 8>& inValues, DrawStatistics& ioStatistics) const;
	// Full-screen pass into the framebuffer with the current shader.
	void Draw(const Target& inFrom, GLuint inTo, int inWidth, int inHeight, DrawStatistics& ioStatistics,
	          bool inMultiplies = false) const;
	void UseCopyProgram();
	void CopyFinished(GLuint inTo, int inWidth, int inHeight, DrawStatistics& ioStatistics);

	int m_Samples = 0;
	Target m_Scene;
	Target m_Graded;
	Target m_Scaled;
	const Target* m_Finished = &m_Scene; // the last frame
	std::array<Target, 2> m_Glow;
	Target m_DepthCopy; // without multisampling, so that shaders can read it
	std::array<Target, 2> m_Occlusion;
	GlRenderbuffer m_Depth;
	GlFramebuffer m_SampledBuffer;
	GlRenderbuffer m_SampledColor;
	GlRenderbuffer m_SampledDepth;
	GlVertexArray m_NoVertices;
	std::unique_ptr<GlProgram> m_OcclusionProgram;
	std::unique_ptr<GlProgram> m_SmoothProgram;
	std::unique_ptr<GlProgram> m_GlowProgram;
	std::unique_ptr<GlProgram> m_BlurProgram;
	std::unique_ptr<GlProgram> m_GradeProgram;
	std::unique_ptr<GlProgram> m_CopyProgram;
};

} // namespace engine
