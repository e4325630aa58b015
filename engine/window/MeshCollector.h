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

// Adds mesh renderers to a draw list, in their current pose.
class MeshCollector
{
public:
	MeshCollector() = default;
	// Only adds the shapes of opaque surfaces: for shadow maps, and for surfaces onto which a projector shines.
	explicit MeshCollector(DrawList& outList);
	// Adds all surfaces with their materials and lighting, as the camera renders them.
	MeshCollector(DrawList& outList, const Camera& inCamera, const ViewLights& inLights, const ViewUniforms& inBlock);

	void Add(MeshRenderer& inRenderer, const Bounds& inBounds) const;

private:
	// Sets the baked or ambient light and the reflection probe.
	void ApplyBakedLight(const MeshRenderer& inRenderer, const Vector3& inPlace, DrawList::Item& ioItem) const;
	std::uint32_t FindUnusedFeatures(const DrawList::Item& inItem, const Bounds& inBounds) const;
	void AddShape(const MeshRenderer& inRenderer, DrawList::Item& ioItem) const;
	void AddParts(const MeshRenderer& inRenderer, float inDistance, DrawList::Item& ioItem) const;

	DrawList* m_List = nullptr;
	const Camera* m_Camera = nullptr;
	const ViewLights* m_Lights = nullptr;
	const BakedLight* m_Baked = nullptr;
	std::array<Float4, 3> m_Ambient{}; // as from LightProbe::LinearIrradiance()
	float m_FogStart = 0.0f;
	const ShaderTraits* m_Replacement = nullptr;
	Vector3 m_Eye;
};

} // namespace engine
