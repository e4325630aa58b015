#pragma once

#include "engine/maths/Shapes.h"
#include "engine/window/DrawList.h"

namespace engine
{

class Camera;
class MeshRenderer;
class ViewLights;
struct ViewBlock;

// Puts mesh renderers into a list as they stand right now.
class MeshCollector
{
public:
	MeshCollector() = default;
	// Only the shapes of what is solid: for shadows, and for what a projector shines on.
	explicit MeshCollector(DrawList& outList);
	// As the camera shows them.
	MeshCollector(DrawList& outList, const Camera& inCamera, const ViewLights& inLights, const ViewBlock& inBlock);

	void Add(MeshRenderer& inRenderer, const Bounds& inBounds) const;

private:
	std::uint32_t FindIdle(const DrawList::Item& inItem, const Bounds& inBounds) const;
	void AddParts(const MeshRenderer& inRenderer, float inDistance, DrawList::Item& ioItem) const;

	DrawList* m_List = nullptr;
	const Camera* m_Camera = nullptr;
	const ViewLights* m_Lights = nullptr;
	float m_FogStart = 0.0f;
	const ShaderTraits* m_Replacement = nullptr;
	Vector3 m_Eye;
};

} // namespace engine
