#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"
#include "engine/physics/MeshGeometry.h"

#include <optional>

namespace engine
{

// Axis segment of a capsule; of a sphere, a point.
struct Segment
{
	Vector3 A;
	Vector3 B;

	Segment operator+(const Vector3& inOffset) const { return {A + inOffset, B + inOffset}; }
};

// A collider's shape in world space, for the narrow phase.
struct CollisionShape
{
	enum class Kind
	{
		Capsule, // sphere or capsule
		Box,
		Triangle,
		Hull,
		TriangleMesh // not convex: many triangles without an interior
	};

	Kind Form = Kind::Capsule;
	Vector3 Center;
	Quaternion Rotation; // the axis of a capsule is its y
	// Half the size of a box, the scale of a mesh, or in y half the length of a capsule's axis segment.
	Vector3 Extent;
	Segment Line; // axis of a capsule or sphere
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

// Signed distance from the shape to the axis segment of a capsule, with the closest point. Negative if the segment is
// inside; then the normal is the shortest way out. Not for triangle meshes.
ShapeHit FindClosestPoint(const CollisionShape& inShape, const Segment& inLine);

// Returns the first hit of a ray; std::nullopt if it misses or starts inside. The direction must be normalised.
std::optional<ShapeHit> CastRay(const CollisionShape& inShape, const Vector3& inOrigin, const Vector3& inDirection,
                                float inLength);

// Returns how far a capsule can move until it is within inGap of the shape, or std::nullopt if nothing stops it. If it
// is that near already, it is stopped immediately, unless it moves away. Not for triangle meshes.
std::optional<ShapeHit> SweepCapsule(const CollisionShape& inShape, const Segment& inLine, float inRadius,
                                     const Vector3& inDirection, float inLength, float inGap);

bool Overlap(const CollisionShape& inA, const CollisionShape& inB);

// Visits the shape itself or, for a triangle mesh, each triangle near the box.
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
