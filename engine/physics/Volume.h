#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"
#include "engine/physics/MeshGeometry.h"

#include <optional>

namespace engine
{

// The line within a capsule that every point of its surface is one radius away from; of a sphere, a point.
struct Core
{
	Vector3 A;
	Vector3 B;

	Core operator+(const Vector3& inOffset) const { return {A + inOffset, B + inOffset}; }
};

// A collider's shape as it stands in the world.
struct Volume
{
	enum class Kind
	{
		Round, // sphere or capsule
		Box,
		Triangle,
		Hull,
		Surface // a mesh that is no hull: many triangles, nothing inside
	};

	Kind Form = Kind::Round;
	Vector3 Center;
	Quaternion Rotation; // a capsule stands along its y
	// Of a box half its size, of a mesh its scale, of a capsule half its line in y.
	Vector3 Extent;
	Core Line; // of round ones
	float Radius = 0.0f;
	TriangleCorners Corners{};              // of a triangle
	const MeshGeometry* Geometry = nullptr; // of meshes

	// The height includes the caps.
	void SetCapsule(const Vector3& inCenter, const Quaternion& inRotation, float inRadius, float inHeight);

	bool IsEmpty() const
	{
		return (Form == Kind::Hull || Form == Kind::Surface) && (Geometry == nullptr || Geometry->IsEmpty());
	}
	Bounds Box() const;
	TriangleCorners ToWorld(const TriangleCorners& inTriangle) const;
};

struct VolumeHit
{
	float Distance;
	Vector3 Point;
	Vector3 Normal;
};

// The way from the volume to the line of a capsule: negative when the line is inside, the normal then shows the
// shortest way out. Not for surfaces.
VolumeHit NearestTo(const Volume& inVolume, const Core& inLine);

// The first touch of a ray of that length; none when it starts inside. The direction is normalised.
std::optional<VolumeHit> CastRay(const Volume& inVolume, const Vector3& inOrigin, const Vector3& inDirection,
                                 float inLength);

// How far a capsule can go until it is as near as the gap. One that is nearer already is stopped at once, unless it
// moves away. Not for surfaces.
std::optional<VolumeHit> CastCore(const Volume& inVolume, const Core& inLine, float inRadius,
                                  const Vector3& inDirection, float inLength, float inGap);

bool Overlap(const Volume& inA, const Volume& inB);

// Calls for the volume itself or, when it is a surface, for each triangle near the box.
template <class Visit>
void ForEachPiece(const Volume& inVolume, const Bounds& inNear, Visit inVisit);
Bounds ToMeshSpace(const Volume& inVolume, const Bounds& inBox);

template <class Visit>
void ForEachPiece(const Volume& inVolume, const Bounds& inNear, Visit inVisit)
{
	if (inVolume.Form != Volume::Kind::Surface)
	{
		inVisit(inVolume);
		return;
	}
	Volume piece;
	piece.Form = Volume::Kind::Triangle;
	inVolume.Geometry->ForEachTriangle(ToMeshSpace(inVolume, inNear), [&](const TriangleCorners& inTriangle) {
		piece.Corners = inVolume.ToWorld(inTriangle);
		inVisit(piece);
	});
}

} // namespace engine
