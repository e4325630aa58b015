#include "engine/render/MeshShapes.h"

#include "engine/maths/Scalar.h"
#include "engine/render/RenderQuality.h"

#include <cmath>

namespace engine
{

namespace
{

// A narrower upper end leans the sides, and with them what they face.
void Taper(const MeshShape& inShape, MeshVertex& ioVertex)
{
	const float height = std::max(inShape.Size.Y, 1e-6f);
	const float up = ioVertex.Position.Y / height + 0.5f;
	const auto lean = [&](float inTop, float& ioPlace, float& ioNormal) {
		const float share = std::max(1.0f + (inTop - 1.0f) * up, 0.01f);
		ioVertex.Normal.Y -= ioNormal * ioPlace * (inTop - 1.0f) / (height * share);
		ioNormal /= share;
		ioPlace *= share;
	};
	lean(inShape.Top.X, ioVertex.Position.X, ioVertex.Normal.X);
	lean(inShape.Top.Y, ioVertex.Position.Z, ioVertex.Normal.Z);
}

int CountSides(const MeshShape& inShape)
{
	const int sides = RenderQuality::Current().HasFineMeshes ? inShape.Sides : inShape.Sides * 2 / 3;
	return std::max(sides, std::min(inShape.Sides, 6));
}

} // namespace

void MeshBuilder::Add(const MeshShape& inShape)
{
	const auto part = static_cast<std::size_t>(std::max(inShape.Part, 0));
	m_Parts.resize(std::max(m_Parts.size(), part + 1));
	m_Indices = &m_Parts[part];
	const std::size_t first = m_Vertices.size();
	switch (inShape.Kind)
	{
	case MeshShape::ShapeKind::Box:
		AddBox(inShape);
		break;
	case MeshShape::ShapeKind::Cylinder:
		AddCylinder(inShape);
		break;
	case MeshShape::ShapeKind::Sphere:
	case MeshShape::ShapeKind::Capsule:
		AddSphere(inShape);
		break;
	case MeshShape::ShapeKind::Quad:
		AddQuad(inShape);
		break;
	}
	Place(inShape, first);
}

void MeshBuilder::Finish(Mesh& outMesh)
{
	std::vector<std::uint32_t> indices;
	std::vector<Mesh::Part> parts;
	for (const std::vector<std::uint32_t>& part : m_Parts)
	{
		parts.push_back({static_cast<std::uint32_t>(indices.size()), static_cast<std::uint32_t>(part.size())});
		indices.insert(indices.end(), part.begin(), part.end());
	}
	outMesh.SetBones(m_Bones);
	outMesh.SetGeometry(m_Vertices, indices, std::move(parts));
}

std::uint32_t MeshBuilder::AddVertex(const Vector3& inPosition, const Vector3& inNormal, Vector2 inUv)
{
	MeshVertex vertex;
	vertex.Position = inPosition;
	vertex.Normal = inNormal;
	vertex.Uv = inUv;
	m_Vertices.push_back(vertex);
	return static_cast<std::uint32_t>(m_Vertices.size() - 1);
}

void MeshBuilder::AddTriangle(std::uint32_t inA, std::uint32_t inB, std::uint32_t inC)
{
	const Vector3& a = m_Vertices[inA].Position;
	const Vector3& b = m_Vertices[inB].Position;
	const Vector3& c = m_Vertices[inC].Position;
	const Vector3 front = Cross(b - a, c - a);
	if (front.SquaredLength() > 0.0f)
	{
		const bool looksOut = Dot(front, a + b + c) >= 0.0f;
		m_Indices->insert(m_Indices->end(), {inA, looksOut ? inB : inC, looksOut ? inC : inB});
	}
}

// Every corner has a vertex on each of its three faces. Cut edges only join these, so their light runs softly from
// face to face.
void MeshBuilder::AddBox(const MeshShape& inShape)
{
	const std::array<float, 3> half = {inShape.Size.X * 0.5f, inShape.Size.Y * 0.5f, inShape.Size.Z * 0.5f};
	const float bevel = RenderQuality::Current().HasFineMeshes ? inShape.Bevel : 0.0f;
	std::array<std::array<std::uint32_t, 8>, 3> corners{};
	const auto sign = [](std::size_t inCorner, std::size_t inAxis) {
		return (inCorner >> inAxis & 1u) != 0 ? 1.0f : -1.0f;
	};
	for (std::size_t face = 0; face < 3; ++face)
	{
		for (std::size_t corner = 0; corner < 8; ++corner)
		{
			std::array<float, 3> place{};
			for (std::size_t axis = 0; axis < 3; ++axis)
			{
				const float cut = axis == face ? 0.0f : std::min(bevel, half[axis]);
				place[axis] = sign(corner, axis) * (half[axis] - cut);
			}
			std::array<float, 3> normal{};
			normal[face] = sign(corner, face);
			const std::size_t across = face == 0 ? 2 : 0;
			const std::size_t along = face == 1 ? 2 : 1;
			// To the right as somebody in front of the face sees it.
			const float right = sign(corner, across) * (face == 2 ? -1.0f : 1.0f) * normal[face];
			corners[face][corner] = AddVertex({place[0], place[1], place[2]}, {normal[0], normal[1], normal[2]},
			                                  {0.5f + 0.5f * right, 0.5f + 0.5f * sign(corner, along)});
		}
	}
	const auto quad = [this](std::uint32_t inA, std::uint32_t inB, std::uint32_t inC, std::uint32_t inD) {
		AddTriangle(inA, inB, inC);
		AddTriangle(inA, inC, inD);
	};
	for (std::size_t axis = 0; axis < 3; ++axis)
	{
		const std::size_t next = 1u << ((axis + 1) % 3);
		const std::size_t last = 1u << ((axis + 2) % 3);
		for (const std::size_t side : {std::size_t{0}, std::size_t{1} << axis})
		{
			const auto& face = corners[axis];
			quad(face[side], face[side | next], face[side | next | last], face[side | last]);
		}
		for (const std::size_t edge : {std::size_t{0}, next, last, next | last})
		{
			const auto& one = corners[(axis + 1) % 3];
			const auto& other = corners[(axis + 2) % 3];
			const std::size_t end = edge | std::size_t{1} << axis;
			quad(one[edge], one[end], other[end], other[edge]);
		}
	}
	for (std::size_t corner = 0; corner < 8; ++corner)
	{
		AddTriangle(corners[0][corner], corners[1][corner], corners[2][corner]);
	}
}

void MeshBuilder::AddCylinder(const MeshShape& inShape)
{
	const Vector3 half = inShape.Size * 0.5f;
	const int sides = CountSides(inShape);
	const auto around = [&](float inStep) {
		const float angle = inStep / static_cast<float>(sides) * 360.0f * DEGREES_TO_RADIANS;
		return Vector3{std::sin(angle), 0.0f, std::cos(angle)};
	};
	// Both ends of an edge, with the direction in which their wall looks.
	const auto addEdge = [&](float inStep, float inFacing) {
		const Vector3 out = around(inStep);
		const Vector3 facing = around(inFacing);
		const Vector3 normal = Vector3{facing.X * half.Z, 0.0f, facing.Z * half.X}.Normalized();
		const float along = inStep / static_cast<float>(sides);
		const std::uint32_t low = AddVertex({out.X * half.X, -half.Y, out.Z * half.Z}, normal, {along, 0.0f});
		AddVertex({out.X * half.X, half.Y, out.Z * half.Z}, normal, {along, 1.0f});
		return low;
	};
	// Few sides are meant as edges, many as a round body whose walls share their light.
	const bool isRound = inShape.Sides > 8;
	std::uint32_t last = isRound ? addEdge(0.0f, 0.0f) : 0;
	for (int side = 0; side < sides; ++side)
	{
		const auto step = static_cast<float>(side);
		last = isRound ? last : addEdge(step, step + 0.5f);
		const std::uint32_t next = addEdge(step + 1.0f, isRound ? step + 1.0f : step + 0.5f);
		AddTriangle(last, next, next + 1);
		AddTriangle(last, next + 1, last + 1);
		last = next;
	}
	for (const float up : {-1.0f, 1.0f})
	{
		const auto first = static_cast<std::uint32_t>(m_Vertices.size());
		for (int side = 0; side < sides; ++side)
		{
			const Vector3 out = around(static_cast<float>(side));
			AddVertex({out.X * half.X, up * half.Y, out.Z * half.Z}, {0.0f, up, 0.0f},
			          {0.5f + 0.5f * out.X, 0.5f + 0.5f * out.Z});
		}
		for (std::uint32_t side = 1; side + 1 < static_cast<std::uint32_t>(sides); ++side)
		{
			AddTriangle(first, first + side, first + side + 1);
		}
	}
}

// A capsule is a ball whose halves are drawn apart.
void MeshBuilder::AddSphere(const MeshShape& inShape)
{
	Vector3 half = inShape.Size * 0.5f;
	float apart = 0.0f;
	if (inShape.Kind == MeshShape::ShapeKind::Capsule)
	{
		const float radius = std::min(std::max(half.X, half.Z), half.Y);
		apart = half.Y - radius;
		half.Y = radius;
	}
	const int sides = CountSides(inShape);
	// A capsule's are odd, so that none lies on the middle where it parts.
	const int rings = apart > 0.0f ? (sides / 4 + 1) | 1 : std::max(sides / 2, 2);
	std::vector<std::uint32_t> last;
	for (int ring = 0; ring <= rings; ++ring)
	{
		const float up = static_cast<float>(ring) / static_cast<float>(rings);
		const float height = -std::cos(up * 180.0f * DEGREES_TO_RADIANS);
		const float width = std::sin(up * 180.0f * DEGREES_TO_RADIANS);
		std::vector<std::uint32_t> present;
		for (int side = 0; side <= sides; ++side)
		{
			const float turn = static_cast<float>(side) / static_cast<float>(sides);
			const float angle = turn * 360.0f * DEGREES_TO_RADIANS;
			const Vector3 out{std::sin(angle) * width, height, std::cos(angle) * width};
			const Vector3 normal = Vector3{out.X / half.X, out.Y / half.Y, out.Z / half.Z}.Normalized();
			present.push_back(
			    AddVertex(Scale(out, half) + Vector3::Up() * std::copysign(apart, height), normal, {turn, up}));
		}
		for (std::size_t side = 0; ring > 0 && side + 1 < present.size(); ++side)
		{
			AddTriangle(last[side], last[side + 1], present[side + 1]);
			AddTriangle(last[side], present[side + 1], present[side]);
		}
		last = std::move(present);
	}
}

void MeshBuilder::AddQuad(const MeshShape& inShape)
{
	const Vector3 half = inShape.Size * 0.5f;
	const std::uint32_t first = AddVertex({half.X, -half.Y, 0.0f}, Vector3::Forward(), {0.0f, 0.0f});
	AddVertex({half.X, half.Y, 0.0f}, Vector3::Forward(), {0.0f, 1.0f});
	AddVertex({-half.X, half.Y, 0.0f}, Vector3::Forward(), {1.0f, 1.0f});
	AddVertex({-half.X, -half.Y, 0.0f}, Vector3::Forward(), {1.0f, 0.0f});
	m_Indices->insert(m_Indices->end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void MeshBuilder::Place(const MeshShape& inShape, std::size_t inFirst)
{
	const std::array<std::uint8_t, 4> color = inShape.Color.ToBytes();
	std::uint8_t bone = 0;
	for (std::size_t i = 0; i < m_Bones.size(); ++i)
	{
		bone = m_Bones[i].Name == inShape.Bone ? static_cast<std::uint8_t>(i) : bone;
	}
	for (std::size_t i = inFirst; i < m_Vertices.size(); ++i)
	{
		MeshVertex& vertex = m_Vertices[i];
		Taper(inShape, vertex);
		vertex.Position = inShape.Position + inShape.Rotation * vertex.Position;
		vertex.Normal = (inShape.Rotation * vertex.Normal).Normalized();
		vertex.Color = {color[0], color[1], color[2], 255};
		vertex.Tint = static_cast<std::uint8_t>(std::lround(std::clamp(inShape.Tint, 0.0f, 1.0f) * 255.0f));
		vertex.Bones = {bone, bone};
	}
}

} // namespace engine
