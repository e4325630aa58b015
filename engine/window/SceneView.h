#pragma once

#include "engine/window/BillboardList.h"
#include "engine/window/GlProgram.h"
#include "engine/window/MeshCollector.h"
#include "engine/window/OcclusionCuller.h"
#include "engine/window/ViewUniforms.h"

#include <memory>
#include <vector>

namespace engine
{

class Camera;
class PostProcessChain;
class Renderer;
class ShadowMap;

// Renders the view of one camera. Kept from frame to frame, so that its lists reuse their memory.
class SceneView
{
public:
	// Collects what the camera sees. Listeners of Renderer::OnWillRender may let other cameras render meanwhile.
	void Gather(Camera& inCamera, const ShadowMap& inShadow);
	// Draws into the camera's part of the bound framebuffer. inOcclusion adds ambient occlusion; nullptr if there is
	// none.
	void Draw(const Camera& inCamera, const ShadowMap& inShadow, PostProcessChain* inOcclusion,
	          DrawStatistics& ioStatistics);

	const ViewUniforms& Block() const { return m_Block; }

private:
	void FillBlock(const Camera& inCamera, const ShadowMap& inShadow);
	void FindVisible(const Camera& inCamera);
	void FindOccluders(const Camera& inCamera);
	bool RaiseWillRender();
	void Add(Renderer& inRenderer, const Bounds& inBounds, const Camera& inCamera);
	void Clear(const Camera& inCamera) const;
	void DrawOutlines(DrawStatistics& ioStatistics) const;
	void DrawSky(const Camera& inCamera, DrawStatistics& ioStatistics);
	void DrawProjectors(const Camera& inCamera, DrawStatistics& ioStatistics);

	struct Seen
	{
		engine::Renderer* Renderer;
		engine::Bounds Bounds;
	};

	ViewUniforms m_Block;
	ViewLights m_Lights;
	std::vector<Seen> m_Visible;
	OcclusionCuller m_OcclusionCuller;
	DrawList m_Meshes;
	MeshCollector m_Collector;
	DrawList m_ProjectorTargets; // what a projector shines on
	BillboardList m_Billboards;
	StreamBuffer m_ViewBuffer;
	std::unique_ptr<GlProgram> m_Sky;
	GlVertexArray m_NoVertices;
};

} // namespace engine
