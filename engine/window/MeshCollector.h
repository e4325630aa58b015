#pragma once

#include "engine/maths/Shapes.h"
#include "engine/window/DrawList.h"
#include "engine/window/ViewUniforms.h"

#include <array>

namespace engine
{

class BakedLight;
class Camera;
class MeshRenderer;

// Puts mesh renderers into a list as they stand right now.
class MeshCollector
{
public:
	MeshCollector() = default;
	// Only the shapes of what is solid: for shadows, and for what a projector shines on.
	explicit MeshCollector(DrawList& outList);
	// As the camera shows them.
	MeshCollector(DrawList& outList, const Camera& inCamera, const ViewLights& inLights, const ViewUniforms& inBlock);

	void Add(MeshRenderer& inRenderer, const Bounds& inBounds) const;

private:
	// The light around it that does not change.
	void Surround(const MeshRenderer& inRenderer, const Vector3& inPlace, DrawList::Item& ioItem) const;
	std::uint32_t FindUnusedFeatures(const DrawList::Item& inItem, const Bounds& inBounds) const;
	void AddShape(const MeshRenderer& inRenderer, DrawList::Item& ioItem) const;
	void AddParts(const MeshRenderer& inRenderer, float inDistance, DrawList::Item& ioItem) const;

	DrawList* m_List = nullptr;
	const Camera* m_Camera = nullptr;
	const ViewLights* m_Lights = nullptr;
	const BakedLight* m_Baked = nullptr;
	std::array<Float4, 3> m_Ambient{}; // as a probe's planes
	float m_FogStart = 0.0f;
	const ShaderTraits* m_Replacement = nullptr;
	Vector3 m_Eye;
};

} // namespace engine
