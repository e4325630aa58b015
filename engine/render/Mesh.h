#pragma once

#include "engine/core/DeviceResource.h"
#include "engine/maths/Matrix4.h"
#include "engine/maths/Shapes.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

class Material;

struct MeshVertex
{
	Vector3 Position;
	Vector3 Normal = Vector3::Up();
	Vector2 Uv;
	Vector2 LightmapUv;
	std::array<std::uint8_t, 4> Color = {255, 255, 255, 255}; // red, green, blue, opacity
	// Gloss, metal, glow, and openness: how much of the light around reaches it.
	std::array<std::uint8_t, 4> Finish = {0, 0, 0, 255};
	// Those that it moves with, by their place in the mesh's list, and how much the first of them counts.
	std::array<std::uint8_t, 2> Bones = {};
	std::uint8_t FirstWeight = 255;
	std::uint8_t Tint = 255; // how far the material's colour tints it
};

struct MeshBone
{
	std::string Name;
	// From the mesh's space into the bone's, as the mesh was modelled around it.
	Matrix4 ToBone;
};

// Triangles, clockwise when seen from the front. A model data/PATH.glb, which only a device that draws can read; or one
// of the built-in "Shapes/Box" and others (see MeshShapes.h); or filled at run time. A file is only read when somebody
// asks for what is in it.
class Mesh
{
public:
	static constexpr std::size_t MAX_BONES = 64;

	// The indices that one of the renderer's materials draws.
	struct Part
	{
		std::uint32_t First = 0;
		std::uint32_t Count = 0;
		// For renderers that name none.
		std::shared_ptr<engine::Material> Material = {};
	};

	Mesh() = default;
	Mesh(const Mesh&) = delete;
	Mesh& operator=(const Mesh&) = delete;

	static std::shared_ptr<Mesh> LoadResource(const std::string& inPath);

	const std::vector<MeshVertex>& Vertices() const;
	const std::vector<std::uint32_t>& Indices() const;
	const std::vector<Part>& Parts() const;
	const std::vector<MeshBone>& Bones() const;
	engine::Bounds Bounds() const;

	// Takes the place of what was there; without parts the first material draws it all. The vectors are swapped, so
	// that a mesh that changes every frame can keep using the same two.
	void SetGeometry(std::vector<MeshVertex>& ioVertices, std::vector<std::uint32_t>& ioIndices,
	                 std::vector<Part> inParts = {});
	void SetBones(std::vector<MeshBone> inBones) { m_Bones = std::move(inBones); }
	// Counts the changes, so that the device notices them.
	int Version() const { return m_Version; }

	mutable DeviceResource DeviceData;

private:
	void Read() const;

	mutable std::string m_Path; // until it has been read
	std::vector<MeshVertex> m_Vertices;
	std::vector<std::uint32_t> m_Indices;
	std::vector<Part> m_Parts;
	std::vector<MeshBone> m_Bones;
	engine::Bounds m_Bounds;
	int m_Version = 1;
};

} // namespace engine
