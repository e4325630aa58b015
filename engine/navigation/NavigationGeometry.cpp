#include "engine/navigation/NavigationGeometry.h"

#include "engine/physics/ColliderBroadphase.h"

#include <array>
#include <cmath>
#include <numbers>

namespace engine
{

namespace
{

void AddTriangle(CollisionMesh& outMesh, const Vector3& inA, const Vector3& inB, const Vector3& inC)
{
	for (const Vector3& corner : {inA, inB, inC})
	{
		outMesh.Triangles.push_back(static_cast<int>(outMesh.Vertices.size()));
		outMesh.Vertices.push_back(corner);
	}
}

// Adds a triangle of a convex shape, with its front facing away from the shape's centre.
void AddOuterTriangle(CollisionMesh& outMesh, const Vector3& inMiddle, const Vector3& inA, const Vector3& inB,
                      const Vector3& inC)
{
	const bool looksOut = Dot(Cross(inB - inA, inC - inA), inA - inMiddle) > 0.0f;
	AddTriangle(outMesh, inA, looksOut ? inB : inC, looksOut ? inC : inB);
}

void AddBox(CollisionMesh& outMesh, const CollisionShape& inBox)
{
	std::array<Vector3, 8> corners;
	for (int i = 0; i < 8; ++i)
	{
		const Vector3 side{i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
		corners[static_cast<std::size_t>(i)] = inBox.Center + inBox.Rotation * Scale(side, inBox.Extent);
	}
	constexpr std::array<std::array<std::size_t, 4>, 6> SIDES{
	    {{0, 1, 3, 2}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 3, 7, 5}}};
	for (const auto& side : SIDES)
	{
		AddOuterTriangle(outMesh, inBox.Center, corners[side[0]], corners[side[1]], corners[side[2]]);
		AddOuterTriangle(outMesh, inBox.Center, corners[side[0]], corners[side[2]], corners[side[3]]);
	}
}

// Approximates a capsule by an upright prism with eight sides.
void AddRound(CollisionMesh& outMesh, const CollisionShape& inRound)
{
	const Bounds box = inRound.Box();
	const Vector3 top{box.Center.X, box.Max().Y, box.Center.Z};
	constexpr int SIDES = 8;
	const auto corner = [&](int inIndex, float inHeight) {
		const float angle = 2.0f * std::numbers::pi_v<float> * static_cast<float>(inIndex) / SIDES;
		return Vector3{box.Center.X + box.HalfExtents.X * std::cos(angle), inHeight,
		               box.Center.Z + box.HalfExtents.Z * std::sin(angle)};
	};
	for (int i = 0; i < SIDES; ++i)
	{
		const Vector3 a = corner(i, box.Min().Y);
		const Vector3 b = corner(i + 1, box.Min().Y);
		const Vector3 c = corner(i + 1, box.Max().Y);
		const Vector3 d = corner(i, box.Max().Y);
		AddOuterTriangle(outMesh, box.Center, a, b, c);
		AddOuterTriangle(outMesh, box.Center, a, c, d);
		AddOuterTriangle(outMesh, box.Center, d, c, top);
	}
}

void AddMesh(CollisionMesh& outMesh, const CollisionShape& inShape)
{
	const Vector3 middle = inShape.Box().Center;
	for (std::size_t i = 0; i < inShape.Geometry->TriangleCount(); ++i)
	{
		const TriangleCorners triangle = inShape.ToWorld(inShape.Geometry->Triangle(i));
		if (inShape.Form == CollisionShape::Kind::Hull)
		{
			AddOuterTriangle(outMesh, middle, triangle[0], triangle[1], triangle[2]);
		}
		else
		{
			AddTriangle(outMesh, triangle[0], triangle[1], triangle[2]);
		}
	}
}

} // namespace

CollisionMesh CollectNavigationGeometry(int inLayerMask, const std::function<bool(const Collider&)>& inIsGround)
{
	CollisionMesh ground;
	ColliderBroadphase& broadphase = ColliderBroadphase::The();
	broadphase.Refresh(static_cast<std::uint32_t>(inLayerMask));
	constexpr float FAR_AWAY = 1e6f;
	broadphase.ForEachNear({{}, Vector3::One() * FAR_AWAY}, [&](const ColliderProxy& inProxy) {
		const bool isWanted = (static_cast<unsigned>(inLayerMask) >> inProxy.Layer & 1u) != 0;
		if (!isWanted || inProxy.IsTrigger || inProxy.IsMover() || inProxy.Shape.IsEmpty() ||
		    !inIsGround(inProxy.Owner))
		{
			return;
		}
		switch (inProxy.Shape.Form)
		{
		case CollisionShape::Kind::Box:
			AddBox(ground, inProxy.Shape);
			break;
		case CollisionShape::Kind::Capsule:
			AddRound(ground, inProxy.Shape);
			break;
		default:
			AddMesh(ground, inProxy.Shape);
			break;
		}
	});
	return ground;
}

} // namespace engine
