#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"
#include "engine/physics/MeshGeometry.h"

#include <optional>

namespace engine
{

// The line within a capsule that every point of its surface is one radius away from; of a sphere, a point.
struct Segment
{
	Vector3 A;
	Vector3 B;

	Segment operator+(const Vector3& inOffset) const { return {A + inOffset, B + inOffset}; }
};

// A collider's shape as it stands in the world.
struct CollisionShape
{
	enum class Kind
	{
		Capsule, // sphere or capsule
		Box,
		Triangle,
		Hull,
		TriangleMesh // a mesh that is no hull: many triangles, nothing inside
	};

	Kind Form = Kind::Capsule;
	Vector3 Center;
	Quaternion Rotation; // a capsule stands along its y
	// Of a box half its size, of a mesh its scale, of a capsule half its line in y.
	Vector3 Extent;
	Segment Line; // of round ones
	float Radius = 0.0f;
	TriangleCorners Corners{};              // of a triangle
	const MeshGeometry* Geometry = nullptr; // of meshes

	// The height includes the caps.
	void SetCapsule(const Vector3& inCenter, const Quaternion& inRotation, float inRadius, float inHeight);

	bool IsEmpty() const
	{
		return (Form == Kind::Hull || Form == Kind::TriangleMesh) && (Geometry == nullptr || Geometry->IsEmpty());
	}
	Bounds Box() const;
	TriangleCorners ToWorld(const TriangleCorners& inTriangle) const;
};

struct ShapeHit
{
	float Distance;
	Vector3 Point;
	Vector3 Normal;
};

// The way from the volume to the line of a capsule: negative when the line is inside, the normal then shows the
// shortest way out. Not for surfaces.
ShapeHit FindClosestPoint(const CollisionShape& inShape, const Segment& inLine);

// The first touch of a ray of that length; none when it starts inside. The direction is normalised.
std::optional<ShapeHit> CastRay(const CollisionShape& inShape, const Vector3& inOrigin, const Vector3& inDirection,
                                float inLength);

// How far a capsule can go until it is as near as the gap. One that is nearer already is stopped at once, unless it
// moves away. Not for surfaces.
std::optional<ShapeHit> SweepCapsule(const CollisionShape& inShape, const Segment& inLine, float inRadius,
                                     const Vector3& inDirection, float inLength, float inGap);

bool Overlap(const CollisionShape& inA, const CollisionShape& inB);

// Calls for the volume itself or, when it is a surface, for each triangle near the box.
template <class Visit>
void ForEachPiece(const CollisionShape& inShape, const Bounds& inNear, Visit inVisit);
Bounds ToMeshSpace(const CollisionShape& inShape, const Bounds& inBox);

template <class Visit>
void ForEachPiece(const CollisionShape& inShape, const Bounds& inNear, Visit inVisit)
{
	if (inShape.Form != CollisionShape::Kind::TriangleMesh)
	{
		inVisit(inShape);
		return;
	}
	CollisionShape piece;
	piece.Form = CollisionShape::Kind::Triangle;
	inShape.Geometry->ForEachTriangle(ToMeshSpace(inShape, inNear), [&](const TriangleCorners& inTriangle) {
		piece.Corners = inShape.ToWorld(inTriangle);
		inVisit(piece);
	});
}

} // namespace engine
