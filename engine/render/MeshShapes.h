#pragma once

#include "engine/render/Mesh.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine
{

// One simple body of a mesh. All of them stand upright around their middle and are as wide, high and deep as `Size`.
struct MeshShape
{
	enum class ShapeKind
	{
		Box,
		Cylinder,
		Sphere,
		Capsule,
		Quad // upright, its front looks forward
	};

	ShapeKind Kind = ShapeKind::Box;
	Vector3 Position;
	Quaternion Rotation;
	Vector3 Size{1.0f, 1.0f, 1.0f};
	// Width and depth of the upper end, as a share of the lower one's. A cylinder with (0, 0) is a cone.
	Vector2 Top{1.0f, 1.0f};
	// How far a box's edges are cut off, in metres. They then shade softly.
	float Bevel = 0.0f;
	int Sides = 12;
	engine::Color Color;
	// How far the material's colour tints it: 1 for cloth in the team's colour, 0 for skin and metal.
	float Tint = 1.0f;
	std::string Bone; // that it moves with
	// Which of the renderer's materials draws it.
	int Part = 0;

	template <class Record>
	static void Describe(Record& outRecord)
	{
		outRecord.Field("Position", &MeshShape::Position);
		outRecord.Field("Rotation", &MeshShape::Rotation);
		outRecord.Field("Size", &MeshShape::Size);
		outRecord.Field("Top", &MeshShape::Top);
		outRecord.Field("Bevel", &MeshShape::Bevel);
		outRecord.Field("Sides", &MeshShape::Sides);
		outRecord.Field("Color", &MeshShape::Color);
		outRecord.Field("Tint", &MeshShape::Tint);
		outRecord.Field("Bone", &MeshShape::Bone);
		outRecord.Field("Part", &MeshShape::Part);
		outRecord.Field("Kind", &MeshShape::Kind);
	}
};

// Puts shapes together into a mesh's triangles.
class MeshBuilder
{
public:
	explicit MeshBuilder(std::vector<MeshBone> inBones = {}) : m_Bones(std::move(inBones)) {}

	void Add(const MeshShape& inShape);
	void Finish(Mesh& outMesh);

private:
	void AddBox(const MeshShape& inShape);
	void AddCylinder(const MeshShape& inShape);
	void AddSphere(const MeshShape& inShape);
	void AddQuad(const MeshShape& inShape);
	std::uint32_t AddVertex(const Vector3& inPosition, const Vector3& inNormal, Vector2 inUv);
	// Turns the triangle so that it looks away from the middle.
	void AddTriangle(std::uint32_t inA, std::uint32_t inB, std::uint32_t inC);
	// Brings the shape's vertices from its own place to the mesh's.
	void Place(const MeshShape& inShape, std::size_t inFirst);

	std::vector<MeshBone> m_Bones;
	std::vector<MeshVertex> m_Vertices;
	std::vector<std::vector<std::uint32_t>> m_Parts;
	std::vector<std::uint32_t>* m_Indices = nullptr; // of the part that the present shape belongs to
};

} // namespace engine
