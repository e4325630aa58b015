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

// Holds the renderer for all mesh decals of one type, and the areas of its texture that they show.
class DecalSet final : public engine::Component
{
public:
	engine::MeshRenderer* Renderer() const;
	int UVRectangleCount() const { return static_cast<int>(m_UVRectangles.size()); }
	engine::Rect UVRectangle(int inIndex) const;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Rect> m_UVRectangles; // empty: the whole texture
};

// Projects a texture onto all surfaces in a box, which extends from Position down its own y axis.
struct DecalProjector
{
	engine::Vector3 Position;
	engine::Quaternion Rotation;
	engine::Vector3 Scale;
	float CullingAngle = 90.0f; // maximum angle between surface normal and y axis
	float MeshOffset = 0.01f;   // distance above the surface
	engine::Color AddedLight{0.0f, 0.0f, 0.0f, 1.0f};
	engine::Rect UVRectangle;
	std::size_t VertexCount = 0; // its part of the decal mesh
};

// Geometry of an object that decals are cut from.
struct DecalSurface
{
	std::vector<engine::Vector3> Vertices;
	std::vector<engine::Vector2> LightmapUvs; // one per vertex, or empty
	std::vector<std::uint32_t> Triangles;
	engine::Matrix4 ToWorld;
};

// Mesh of all decals of a type. Clips them out of the surfaces and lifts them slightly, against z-fighting.
class DecalsMesh
{
public:
	explicit DecalsMesh(DecalSet& inDecals);

	const std::vector<DecalProjector>& Projectors() const { return m_Projectors; }
	void Add(DecalProjector inProjector, const DecalSurface& inSurface);
	void RemoveOldest();
	// Applies added and removed decals to the rendered mesh.
	void Update();

private:
	void AddPieceOf(const std::array<std::uint32_t, 3>& inTriangle, const DecalProjector& inProjector,
	                const DecalSurface& inSurface);

	engine::Ref<DecalSet> m_Decals;
	std::shared_ptr<engine::Mesh> m_Mesh;
	std::vector<DecalProjector> m_Projectors;   // oldest first
	std::vector<engine::MeshVertex> m_Vertices; // three per triangle
};
