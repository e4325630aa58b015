#pragma once

#include "engine/core/DeviceSlot.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

struct MeshVertex
{
	Vector3 Position;
	Vector3 Normal = Vector3::Up();
	Vector2 Uv;
	// Red, green, blue; the fourth byte tells how far the material's colour tints the vertex.
	std::array<std::uint8_t, 4> Color = {255, 255, 255, 255};
	// The one that it moves with, by its place in the mesh's list.
	std::uint8_t Bone = 0;
};

// A bone as the mesh was modelled around it.
struct MeshBone
{
	std::string Name;
	Vector3 Position;
	Quaternion Rotation;

	template <class Record>
	static void Describe(Record& outRecord)
	{
		outRecord.Field("Name", &MeshBone::Name);
		outRecord.Field("Position", &MeshBone::Position);
		outRecord.Field("Rotation", &MeshBone::Rotation);
	}
};

// Triangles, clockwise when seen from the front. Made of simple shapes by a file data/PATH.mesh (see MeshShapes.h); or
// one of the built-in "Shapes/Box", "Sphere", "Cylinder", "Capsule", "Cone", "Quad" and "Plane" (a quad on the
// ground), all one unit large; or filled at run time. A file is only read when somebody asks for what is in it.
class Mesh
{
public:
	// The indices that one of the renderer's materials draws.
	struct Part
	{
		std::uint32_t First = 0;
		std::uint32_t Count = 0;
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

	mutable DeviceSlot DeviceData;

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
