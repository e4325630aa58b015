#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Matrix4.h"
#include "engine/maths/Shapes.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{
class Mesh;
class MeshRenderer;
struct MeshVertex;
} // namespace engine

// Where the cut decals of one kind are drawn, in one mesh, and which parts of its picture they show.
class DecalSet final : public engine::Component
{
public:
	engine::MeshRenderer* Renderer() const;
	int UVRectangleCount() const { return static_cast<int>(m_UVRectangles.size()); }
	engine::Rect UVRectangle(int inIndex) const;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Rect> m_UVRectangles; // none: the whole picture
};

// A box that presses its picture down along its own y axis, from its place on, onto whatever lies in it.
struct DecalProjector
{
	engine::Vector3 Position;
	engine::Quaternion Rotation;
	engine::Vector3 Scale;
	float CullingAngle = 90.0f; // degrees by which a surface may look away
	float MeshOffset = 0.01f;   // off the surface
	engine::Color AddedLight{0.0f, 0.0f, 0.0f, 1.0f};
	engine::Rect UVRectangle;
	std::size_t VertexCount = 0; // of the decal mesh; the projectors' vertices lie there in their order
};

// Surfaces as a decal wants to cut them.
struct DecalSurface
{
	std::vector<engine::Vector3> Vertices;
	std::vector<engine::Vector2> LightmapUvs; // one for each vertex, or none
	std::vector<std::uint32_t> Triangles;
	engine::Matrix4 ToWorld;
};

// Cuts pieces out of surfaces, to lie right above them.
class DecalsMesh
{
public:
	explicit DecalsMesh(DecalSet& inDecals);

	const std::vector<DecalProjector>& Projectors() const { return m_Projectors; }
	void Add(DecalProjector inProjector, const DecalSurface& inSurface);
	void RemoveOldest();
	// Shows what was added and removed.
	void Update();

private:
	void AddPieceOf(const std::array<std::uint32_t, 3>& inTriangle, const DecalProjector& inProjector,
	                const DecalSurface& inSurface);

	engine::Ref<DecalSet> m_Decals;
	std::shared_ptr<engine::Mesh> m_Mesh;
	std::vector<DecalProjector> m_Projectors;   // the oldest first
	std::vector<engine::MeshVertex> m_Vertices; // three a triangle
};
