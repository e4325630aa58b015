#include "engine/render/MeshShapes.h"

#include "engine/maths/Scalar.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderQuality.h"

#include <cmath>

namespace engine
{

namespace
{

struct Triangles
{
	std::vector<MeshVertex> Vertices;
	std::vector<std::uint32_t> Indices;

	std::uint32_t AddVertex(const Vector3& inPosition, const Vector3& inNormal, Vector2 inUv)
	{
		MeshVertex vertex;
		vertex.Position = inPosition;
		vertex.Normal = inNormal.Normalized();
		vertex.Uv = inUv;
		Vertices.push_back(vertex);
		return static_cast<std::uint32_t>(Vertices.size() - 1);
	}

	// Orders the vertices so that the triangle faces away from the origin.
	void AddTriangle(std::uint32_t inA, std::uint32_t inB, std::uint32_t inC)
	{
		const Vector3& a = Vertices[inA].Position;
		const Vector3& b = Vertices[inB].Position;
		const Vector3& c = Vertices[inC].Position;
		const Vector3 front = Cross(b - a, c - a);
		if (front.SquaredLength() > 0.0f)
		{
			const bool looksOut = Dot(front, a + b + c) >= 0.0f;
			Indices.insert(Indices.end(), {inA, looksOut ? inB : inC, looksOut ? inC : inB});
		}
	}

	// Corners are clockwise, from the lower left.
	void AddQuad(const Vector3& inNormal, const Vector3& inRight, const Vector3& inUp, const Vector3& inMiddle)
	{
		const auto corner = [&](float inAcross, float inAlong) {
			return AddVertex(inMiddle + inRight * (inAcross - 0.5f) + inUp * (inAlong - 0.5f), inNormal,
			                 {inAcross, inAlong});
		};
		const std::uint32_t first = corner(0.0f, 0.0f);
		corner(0.0f, 1.0f);
		corner(1.0f, 1.0f);
		corner(1.0f, 0.0f);
		Indices.insert(Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
	}

	void MoveTo(Mesh& outMesh) { outMesh.SetGeometry(Vertices, Indices); }
};

int CountSides()
{
	return RenderQuality::Current().HasFineMeshes ? 12 : 8;
}

Vector3 Around(float inShare)
{
	const float angle = inShare * 360.0f * DEGREES_TO_RADIANS;
	return {std::sin(angle), 0.0f, std::cos(angle)};
}

void FillBox(Mesh& outMesh)
{
	Triangles box;
	for (const Vector3& side :
	     {Vector3::Forward(), -Vector3::Forward(), Vector3::Right(), -Vector3::Right(), Vector3::Up(), -Vector3::Up()})
	{
		const Vector3 up = side.Y == 0.0f ? Vector3::Up() : Vector3::Forward();
		// The second argument points right, seen from in front of the side.
		box.AddQuad(side, Cross(side, up), up, side * 0.5f);
	}
	box.MoveTo(outMesh);
}

// Cylinder or cone. inTop is the radius of the upper end relative to the lower one.
void FillRound(Mesh& outMesh, float inTop)
{
	Triangles body;
	const int sides = CountSides();
	for (int side = 0; side <= sides; ++side)
	{
		const float share = static_cast<float>(side) / static_cast<float>(sides);
		const Vector3 out = Around(share);
		const Vector3 normal = out + Vector3::Up() * (0.5f * (1.0f - inTop));
		const std::uint32_t low = body.AddVertex(out * 0.5f - Vector3::Up() * 0.5f, normal, {share, 0.0f});
		const std::uint32_t high = body.AddVertex(out * 0.5f * inTop + Vector3::Up() * 0.5f, normal, {share, 1.0f});
		if (side > 0)
		{
			body.AddTriangle(low - 2, low, high);
			body.AddTriangle(low - 2, high, high - 2);
		}
	}
	for (const float up : {-1.0f, 1.0f})
	{
		const auto first = static_cast<std::uint32_t>(body.Vertices.size());
		for (int side = 0; side < sides; ++side)
		{
			const Vector3 out = Around(static_cast<float>(side) / static_cast<float>(sides)) * 0.5f;
			body.AddVertex(out * (up > 0.0f ? inTop : 1.0f) + Vector3::Up() * (0.5f * up), Vector3::Up() * up,
			               {0.5f + out.X, 0.5f + out.Z});
		}
		for (std::uint32_t side = 1; side + 1 < static_cast<std::uint32_t>(sides); ++side)
		{
			body.AddTriangle(first, first + side, first + side + 1);
		}
	}
	body.MoveTo(outMesh);
}

void FillSphere(Mesh& outMesh)
{
	Triangles ball;
	const int sides = CountSides();
	const int rings = sides / 2;
	for (int ring = 0; ring <= rings; ++ring)
	{
		const float up = static_cast<float>(ring) / static_cast<float>(rings);
		const float angle = up * 180.0f * DEGREES_TO_RADIANS;
		for (int side = 0; side <= sides; ++side)
		{
			const float turn = static_cast<float>(side) / static_cast<float>(sides);
			const Vector3 out = Around(turn) * std::sin(angle) - Vector3::Up() * std::cos(angle);
			const std::uint32_t last = ball.AddVertex(out * 0.5f, out, {turn, up});
			if (ring > 0 && side > 0)
			{
				const std::uint32_t below = last - static_cast<std::uint32_t>(sides) - 1;
				ball.AddTriangle(below - 1, below, last);
				ball.AddTriangle(below - 1, last, last - 1);
			}
		}
	}
	ball.MoveTo(outMesh);
}

void FillQuad(Mesh& outMesh, const Vector3& inNormal, const Vector3& inUp)
{
	Triangles quad;
	quad.AddQuad(inNormal, Cross(inNormal, inUp), inUp, {});
	quad.MoveTo(outMesh);
}

constexpr struct
{
	std::string_view Name;
	MeshShape Fill;
} SHAPES[] = {
    {"Box", &FillBox},
    {"Sphere", &FillSphere},
    {"Cylinder", [](Mesh& outMesh) { FillRound(outMesh, 1.0f); }},
    {"Cone", [](Mesh& outMesh) { FillRound(outMesh, 0.0f); }},
    {"Quad", [](Mesh& outMesh) { FillQuad(outMesh, Vector3::Forward(), Vector3::Up()); }},
    {"Plane", [](Mesh& outMesh) { FillQuad(outMesh, Vector3::Up(), -Vector3::Forward()); }},
};

} // namespace

MeshShape FindMeshShape(std::string_view inName)
{
	for (const auto& shape : SHAPES)
	{
		if (shape.Name == inName)
		{
			return shape.Fill;
		}
	}
	return nullptr;
}

} // namespace engine
