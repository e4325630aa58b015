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
	// Gloss, metalness, emission, and ambient occlusion (255: not occluded).
	std::array<std::uint8_t, 4> Finish = {0, 0, 0, 255};
	// Skinning: the indices of two bones, and the weight of the first.
	std::array<std::uint8_t, 2> Bones = {};
	std::uint8_t FirstWeight = 255;
	std::uint8_t Tint = 255; // how much the material's colour tints it
};

struct MeshBone
{
	std::string Name;
	// Inverse bind pose: from mesh space to bone space.
	Matrix4 ToBone;
};

// Triangle mesh; front faces are clockwise. It is a model data/PATH.glb, which needs a draw device to be read, a
// built-in shape such as "Shapes/Box" (see MeshShapes.h), or filled at run time. Files are read on first access.
class Mesh
{
public:
	static constexpr std::size_t MAX_BONES = 64;

	// Submesh: the indices that are drawn with one material.
	struct Part
	{
		std::uint32_t First = 0;
		std::uint32_t Count = 0;
		// Default for renderers without materials.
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

	// Replaces the geometry; without parts, the first material applies to all of it. Swaps the vectors, so that a mesh
	// that changes every frame can reuse the same two.
	void SetGeometry(std::vector<MeshVertex>& ioVertices, std::vector<std::uint32_t>& ioIndices,
	                 std::vector<Part> inParts = {});
	void SetBones(std::vector<MeshBone> inBones) { m_Bones = std::move(inBones); }
	// Changes with every modification, so that the device can update its copy.
	int Version() const { return m_Version; }

	mutable DeviceResource DeviceData;

private:
	void Read() const;

	mutable std::string m_Path; // empty once it has been read
	std::vector<MeshVertex> m_Vertices;
	std::vector<std::uint32_t> m_Indices;
	std::vector<Part> m_Parts;
	std::vector<MeshBone> m_Bones;
	engine::Bounds m_Bounds;
	int m_Version = 1;
};

} // namespace engine
