#include "engine/physics/CollisionShape.h"

#include "engine/maths/Scalar.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace engine
{

namespace
{

constexpr float MIN_SQUARED_LENGTH = 1e-10f; // shorter vectors have no direction

Vector3 Absolute(const Vector3& inVector)
{
	return {std::abs(inVector.X), std::abs(inVector.Y), std::abs(inVector.Z)};
}

// Half the size of the axis-aligned box around a rotated one.
Vector3 TurnedExtent(const Quaternion& inRotation, const Vector3& inExtent)
{
	return Absolute(inRotation * Vector3{inExtent.X, 0.0f, 0.0f}) +
	       Absolute(inRotation * Vector3{0.0f, inExtent.Y, 0.0f}) +
	       Absolute(inRotation * Vector3{0.0f, 0.0f, inExtent.Z});
}

ShapeHit MakeHit(const Vector3& inOnVolume, const Vector3& inOnLine, const Vector3& inNormalWhenEqual)
{
	const Vector3 way = inOnLine - inOnVolume;
	const float squared = way.SquaredLength();
	if (squared < MIN_SQUARED_LENGTH)
	{
		return {0.0f, inOnVolume, inNormalWhenEqual};
	}
	const float distance = std::sqrt(squared);
	return {distance, inOnVolume, way / distance};
}

// Closest points of two segments, the first of which belongs to the shape.
ShapeHit NearestLines(const Segment& inOwn, const Segment& inOther)
{
	const Vector3 own = inOwn.B - inOwn.A;
	const Vector3 other = inOther.B - inOther.A;
	const Vector3 between = inOwn.A - inOther.A;
	const float a = own.SquaredLength();
	const float e = other.SquaredLength();
	const float f = Dot(other, between);
	float s = 0.0f;
	float t = 0.0f;
	if (a < MIN_SQUARED_LENGTH)
	{
		t = e < MIN_SQUARED_LENGTH ? 0.0f : Clamp01(f / e);
	}
	else
	{
		const float c = Dot(own, between);
		if (e < MIN_SQUARED_LENGTH)
		{
			s = Clamp01(-c / a);
		}
		else
		{
			const float b = Dot(own, other);
			const float area = a * e - b * b;
			s = area > 1e-6f * a * e ? Clamp01((b * f - c * e) / area) : 0.0f;
			t = (b * s + f) / e;
			if (t < 0.0f || t > 1.0f)
			{
				t = Clamp01(t);
				s = Clamp01((b * t - c) / a);
			}
		}
	}
	return MakeHit(inOwn.A + own * s, inOther.A + other * t, Vector3::Up());
}

ShapeHit NearestToRound(const CollisionShape& inShape, const Segment& inLine)
{
	ShapeHit hit = NearestLines(inShape.Line, inLine);
	hit.Point += hit.Normal * inShape.Radius;
	hit.Distance -= inShape.Radius;
	return hit;
}

float At(const Vector3& inVector, int inAxis)
{
	return inAxis == 0 ? inVector.X : inAxis == 1 ? inVector.Y : inVector.Z;
}

Vector3 AxisVector(int inAxis, float inLength)
{
	return {inAxis == 0 ? inLength : 0.0f, inAxis == 1 ? inLength : 0.0f, inAxis == 2 ? inLength : 0.0f};
}

Vector3 ClampToBox(const Vector3& inPoint, const Vector3& inExtent)
{
	return {std::clamp(inPoint.X, -inExtent.X, inExtent.X), std::clamp(inPoint.Y, -inExtent.Y, inExtent.Y),
	        std::clamp(inPoint.Z, -inExtent.Z, inExtent.Z)};
}

// Returns the point of the segment closest to a box around the origin, as a fraction of its length. The squared
// distance along the segment is convex and piecewise quadratic: its minimum is where the slope changes its sign.
float NearestShareToBox(const Segment& inLine, const Vector3& inExtent)
{
	const Vector3 along = inLine.B - inLine.A;
	const auto slope = [&](float inShare) {
		const Vector3 point = inLine.A + along * inShare;
		return Dot(point - ClampToBox(point, inExtent), along);
	};
	float low = 0.0f;
	float high = 1.0f;
	float lowSlope = slope(low);
	float highSlope = slope(high);
	if (lowSlope >= 0.0f || highSlope <= 0.0f)
	{
		return lowSlope >= 0.0f ? 0.0f : 1.0f;
	}
	for (int axis = 0; axis < 3; ++axis)
	{
		for (const float face : {-At(inExtent, axis), At(inExtent, axis)})
		{
			const float step = At(along, axis);
			const float bend = step != 0.0f ? (face - At(inLine.A, axis)) / step : 0.0f;
			if (bend > low && bend < high)
			{
				const float bendSlope = slope(bend);
				(bendSlope < 0.0f ? low : high) = bend;
				(bendSlope < 0.0f ? lowSlope : highSlope) = bendSlope;
			}
		}
	}
	return low + (high - low) * (lowSlope / (lowSlope - highSlope));
}

ShapeHit NearestToBox(const CollisionShape& inShape, const Segment& inLine)
{
	const Quaternion inverse = inShape.Rotation.Inverse();
	const Segment line{inverse * (inLine.A - inShape.Center), inverse * (inLine.B - inShape.Center)};
	const Vector3 point = Lerp(line.A, line.B, NearestShareToBox(line, inShape.Extent));
	const Vector3 onBox = ClampToBox(point, inShape.Extent);
	ShapeHit hit = MakeHit(onBox, point, Vector3::Zero());
	if (hit.Normal == Vector3::Zero())
	{
		// The segment intersects the box: push it out through the face with the smallest depth.
		hit.Distance = -std::numeric_limits<float>::infinity();
		for (int axis = 0; axis < 3; ++axis)
		{
			for (const float side : {1.0f, -1.0f})
			{
				const float depth =
				    At(inShape.Extent, axis) - std::min(side * At(line.A, axis), side * At(line.B, axis));
				if (-depth > hit.Distance)
				{
					hit = {-depth, point, AxisVector(axis, side)};
				}
			}
		}
	}
	return {hit.Distance, inShape.Center + inShape.Rotation * hit.Point, inShape.Rotation * hit.Normal};
}

bool IsInTriangle(const Vector3& inPoint, const TriangleCorners& inCorners, const Vector3& inNormal)
{
	for (int i = 0; i < 3; ++i)
	{
		const Vector3& corner = inCorners[i];
		if (Dot(Cross(inCorners[(i + 1) % 3] - corner, inPoint - corner), inNormal) < 0.0f)
		{
			return false;
		}
	}
	return true;
}

Vector3 NormalOf(const TriangleCorners& inCorners)
{
	return Cross(inCorners[1] - inCorners[0], inCorners[2] - inCorners[0]).Normalized();
}

ShapeHit NearestToTriangle(const TriangleCorners& inCorners, const Segment& inLine)
{
	const Vector3 normal = NormalOf(inCorners);
	const float heightA = Dot(inLine.A - inCorners[0], normal);
	const float heightB = Dot(inLine.B - inCorners[0], normal);
	if (heightA * heightB < 0.0f &&
	    IsInTriangle(inLine.A + (inLine.B - inLine.A) * (heightA / (heightA - heightB)), inCorners, normal))
	{
		// The segment intersects the triangle: push it back to the side with its longer part.
		const float below = std::min(heightA, heightB);
		const float above = std::max(heightA, heightB);
		const Vector3 point = inLine.A + (inLine.B - inLine.A) * (heightA / (heightA - heightB));
		return above >= -below ? ShapeHit{below, point, normal} : ShapeHit{-above, point, -normal};
	}
	ShapeHit nearest{std::numeric_limits<float>::infinity(), {}, normal};
	const auto consider = [&](const ShapeHit& inHit) { nearest = inHit.Distance < nearest.Distance ? inHit : nearest; };
	for (const auto& [point, height] : {std::pair(inLine.A, heightA), std::pair(inLine.B, heightB)})
	{
		if (IsInTriangle(point, inCorners, normal))
		{
			consider({std::abs(height), point - normal * height, height < 0.0f ? -normal : normal});
		}
	}
	for (int i = 0; i < 3; ++i)
	{
		consider(NearestLines({inCorners[i], inCorners[(i + 1) % 3]}, inLine));
	}
	return nearest;
}

ShapeHit NearestToHull(const CollisionShape& inShape, const Segment& inLine)
{
	ShapeHit outside{std::numeric_limits<float>::infinity(), {}, Vector3::Up()};
	ShapeHit inside{-std::numeric_limits<float>::infinity(), {}, Vector3::Up()};
	// The part of the segment that is behind all faces so far.
	float first = 0.0f;
	float last = 1.0f;
	for (std::size_t i = 0; i < inShape.Geometry->TriangleCount(); ++i)
	{
		const TriangleCorners corners = inShape.ToWorld(inShape.Geometry->Triangle(i));
		const Vector3 normal = NormalOf(corners);
		const float heightA = Dot(inLine.A - corners[0], normal);
		const float heightB = Dot(inLine.B - corners[0], normal);
		if (heightA > 0.0f)
		{
			first = heightB > 0.0f ? 2.0f : std::max(first, heightA / (heightA - heightB));
		}
		else if (heightB > 0.0f)
		{
			last = std::min(last, heightA / (heightA - heightB));
		}
		if (const float height = std::min(heightA, heightB); height > inside.Distance)
		{
			inside = {height, inLine.A, normal};
		}
		const ShapeHit hit = NearestToTriangle(corners, inLine);
		outside = hit.Distance < outside.Distance ? hit : outside;
	}
	return first > last ? outside : inside;
}

std::optional<ShapeHit> RayToBox(const CollisionShape& inShape, const Vector3& inOrigin, const Vector3& inDirection,
                                 float inLength)
{
	const Quaternion inverse = inShape.Rotation.Inverse();
	const Vector3 origin = inverse * (inOrigin - inShape.Center);
	const Vector3 direction = inverse * inDirection;
	float enter = 0.0f;
	float leave = inLength;
	Vector3 normal;
	for (int axis = 0; axis < 3; ++axis)
	{
		const float place = At(origin, axis);
		const float step = At(direction, axis);
		const float extent = At(inShape.Extent, axis);
		if (std::abs(step) < 1e-9f)
		{
			if (std::abs(place) > extent)
			{
				return std::nullopt;
			}
			continue;
		}
		const float side = step > 0.0f ? -1.0f : 1.0f;
		const float first = (side * extent - place) / step;
		leave = std::min(leave, (-side * extent - place) / step);
		if (first > enter)
		{
			enter = first;
			normal = AxisVector(axis, side);
		}
		if (enter > leave)
		{
			return std::nullopt;
		}
	}
	if (normal == Vector3::Zero())
	{
		return std::nullopt; // starts inside
	}
	return ShapeHit{enter, inOrigin + inDirection * enter, inShape.Rotation * normal};
}

std::optional<ShapeHit> RayToTriangle(const TriangleCorners& inCorners, const Vector3& inOrigin,
                                      const Vector3& inDirection, float inLength)
{
	const Vector3 normal = NormalOf(inCorners);
	const float approach = -Dot(inDirection, normal);
	const float height = Dot(inOrigin - inCorners[0], normal);
	if (approach <= 0.0f || height < 0.0f || height > approach * inLength)
	{
		return std::nullopt;
	}
	const Vector3 point = inOrigin + inDirection * (height / approach);
	return IsInTriangle(point, inCorners, normal) ? std::optional(ShapeHit{height / approach, point, normal})
	                                              : std::nullopt;
}

std::optional<ShapeHit> RayToHull(const CollisionShape& inShape, const Vector3& inOrigin, const Vector3& inDirection,
                                  float inLength)
{
	// From inside, a ray only meets back faces, which it ignores.
	std::optional<ShapeHit> nearest;
	for (std::size_t i = 0; i < inShape.Geometry->TriangleCount(); ++i)
	{
		const TriangleCorners corners = inShape.ToWorld(inShape.Geometry->Triangle(i));
		if (const auto hit = RayToTriangle(corners, inOrigin, inDirection, nearest ? nearest->Distance : inLength))
		{
			nearest = hit;
		}
	}
	return nearest;
}

// Converts a point to the unscaled space of the mesh.
Vector3 ToMeshSpace(const CollisionShape& inShape, const Vector3& inPoint)
{
	const Vector3 point = inShape.Rotation.Inverse() * (inPoint - inShape.Center);
	return {point.X / inShape.Extent.X, point.Y / inShape.Extent.Y, point.Z / inShape.Extent.Z};
}

std::optional<ShapeHit> RayToSurface(const CollisionShape& inShape, const Vector3& inOrigin, const Vector3& inDirection,
                                     float inLength)
{
	const auto hit = inShape.Geometry->CastRay(ToMeshSpace(inShape, inOrigin),
	                                           ToMeshSpace(inShape, inOrigin + inDirection * inLength));
	if (!hit)
	{
		return std::nullopt;
	}
	const Vector3& scale = inShape.Extent;
	const Vector3 normal{hit->Normal.X / scale.X, hit->Normal.Y / scale.Y, hit->Normal.Z / scale.Z};
	const float distance = hit->Fraction * inLength;
	return ShapeHit{distance, inOrigin + inDirection * distance, inShape.Rotation * normal.Normalized()};
}

std::optional<ShapeHit> RayToRound(const CollisionShape& inShape, const Vector3& inOrigin, const Vector3& inDirection,
                                   float inLength)
{
	const Segment point{inOrigin, inOrigin};
	return NearestToRound(inShape, point).Distance < 0.0f
	           ? std::nullopt
	           : SweepCapsule(inShape, point, 0.0f, inDirection, inLength, 0.0f);
}

// Corners and edges of a box with a side length of 2.
constexpr Vector3 BOX_CORNERS[] = {{-1, -1, -1}, {1, -1, -1}, {1, 1, -1}, {-1, 1, -1},
                                   {-1, -1, 1},  {1, -1, 1},  {1, 1, 1},  {-1, 1, 1}};
constexpr std::array<int, 2> BOX_EDGES[] = {{0, 1}, {1, 2}, {2, 3}, {3, 0}, {4, 5}, {5, 6},
                                            {6, 7}, {7, 4}, {0, 4}, {1, 5}, {2, 6}, {3, 7}};

// Whether an edge of the first shape passes through the second. If two polyhedra overlap, at least one of them has such
// an edge. Bullet's own test sometimes misses shallow overlaps, which would make triggers flicker.
bool HasEdgeInside(const CollisionShape& inAngular, const CollisionShape& inOther)
{
	const auto isInside = [&](const Vector3& inFrom, const Vector3& inTo) {
		return FindClosestPoint(inOther, {inFrom, inTo}).Distance <= 0.0f;
	};
	const auto isTriangleInside = [&](const TriangleCorners& inCorners) {
		return isInside(inCorners[0], inCorners[1]) || isInside(inCorners[1], inCorners[2]) ||
		       isInside(inCorners[2], inCorners[0]);
	};
	if (inAngular.Form == CollisionShape::Kind::Triangle)
	{
		return isTriangleInside(inAngular.Corners);
	}
	if (inAngular.Form == CollisionShape::Kind::Box)
	{
		const auto corner = [&](int inIndex) {
			return inAngular.Center + inAngular.Rotation * Scale(inAngular.Extent, BOX_CORNERS[inIndex]);
		};
		return std::any_of(std::begin(BOX_EDGES), std::end(BOX_EDGES), [&](const std::array<int, 2>& inEdge) {
			return isInside(corner(inEdge[0]), corner(inEdge[1]));
		});
	}
	bool isAnyInside = false;
	for (std::size_t i = 0; i < inAngular.Geometry->TriangleCount() && !isAnyInside; ++i)
	{
		isAnyInside = isTriangleInside(inAngular.ToWorld(inAngular.Geometry->Triangle(i)));
	}
	return isAnyInside;
}

} // namespace

void CollisionShape::SetCapsule(const Vector3& inCenter, const Quaternion& inRotation, float inRadius, float inHeight)
{
	Form = Kind::Capsule;
	Center = inCenter;
	Rotation = inRotation;
	Radius = inRadius;
	Extent = {0.0f, std::max(inHeight * 0.5f - inRadius, 0.0f), 0.0f};
	Line = {Center - Rotation * Extent, Center + Rotation * Extent};
}

Bounds CollisionShape::Box() const
{
	switch (Form)
	{
	case Kind::Capsule:
	{
		const Vector3 radius{Radius, Radius, Radius};
		return {(Line.A + Line.B) * 0.5f, Absolute(Line.B - Line.A) * 0.5f + radius};
	}
	case Kind::Triangle:
	{
		Bounds box{Corners[0], {}};
		box.Encapsulate(Corners[1]);
		box.Encapsulate(Corners[2]);
		return box;
	}
	case Kind::Box:
		return {Center, TurnedExtent(Rotation, Extent)};
	default:
		return {Center + Rotation * Scale(Extent, Geometry->Box().Center),
		        TurnedExtent(Rotation, Absolute(Scale(Extent, Geometry->Box().HalfExtents)))};
	}
}

TriangleCorners CollisionShape::ToWorld(const TriangleCorners& inTriangle) const
{
	const auto place = [this](const Vector3& inCorner) { return Center + Rotation * Scale(Extent, inCorner); };
	return {place(inTriangle[0]), place(inTriangle[1]), place(inTriangle[2])};
}

Bounds ToMeshSpace(const CollisionShape& inShape, const Bounds& inBox)
{
	const Vector3 extent = TurnedExtent(inShape.Rotation.Inverse(), inBox.HalfExtents);
	const Vector3& scale = inShape.Extent;
	return {ToMeshSpace(inShape, inBox.Center), Absolute({extent.X / scale.X, extent.Y / scale.Y, extent.Z / scale.Z})};
}

ShapeHit FindClosestPoint(const CollisionShape& inShape, const Segment& inLine)
{
	switch (inShape.Form)
	{
	case CollisionShape::Kind::Capsule:
		return NearestToRound(inShape, inLine);
	case CollisionShape::Kind::Box:
		return NearestToBox(inShape, inLine);
	case CollisionShape::Kind::Triangle:
		return NearestToTriangle(inShape.Corners, inLine);
	default:
		return NearestToHull(inShape, inLine);
	}
}

std::optional<ShapeHit> CastRay(const CollisionShape& inShape, const Vector3& inOrigin, const Vector3& inDirection,
                                float inLength)
{
	switch (inShape.Form)
	{
	case CollisionShape::Kind::Capsule:
		return RayToRound(inShape, inOrigin, inDirection, inLength);
	case CollisionShape::Kind::Box:
		return RayToBox(inShape, inOrigin, inDirection, inLength);
	case CollisionShape::Kind::Triangle:
		return RayToTriangle(inShape.Corners, inOrigin, inDirection, inLength);
	case CollisionShape::Kind::Hull:
		return RayToHull(inShape, inOrigin, inDirection, inLength);
	default:
		return RayToSurface(inShape, inOrigin, inDirection, inLength);
	}
}

std::optional<ShapeHit> SweepCapsule(const CollisionShape& inShape, const Segment& inLine, float inRadius,
                                     const Vector3& inDirection, float inLength, float inGap)
{
	// Conservative advancement: moves the capsule up to the plane through the closest point, then measures again. A
	// flat face takes two iterations, a round shape a few.
	constexpr int MAX_ITERATIONS = 32;
	constexpr float PRECISION = 1e-4f;
	float travelled = 0.0f;
	for (int look = 0; look < MAX_ITERATIONS; ++look)
	{
		const ShapeHit nearest = FindClosestPoint(inShape, inLine + inDirection * travelled);
		const float approach = -Dot(inDirection, nearest.Normal);
		if (approach < PRECISION)
		{
			return std::nullopt;
		}
		const float free = nearest.Distance - inRadius - inGap;
		if (free < PRECISION)
		{
			return ShapeHit{travelled, nearest.Point, nearest.Normal};
		}
		travelled += free / approach;
		if (travelled > inLength)
		{
			return std::nullopt;
		}
	}
	return std::nullopt;
}

bool Overlap(const CollisionShape& inA, const CollisionShape& inB)
{
	if (inA.Form != CollisionShape::Kind::Capsule && inB.Form == CollisionShape::Kind::Capsule)
	{
		return Overlap(inB, inA);
	}
	if (inA.Form == CollisionShape::Kind::TriangleMesh)
	{
		// Triangle meshes have no interior, so that two of them never overlap.
		return inB.Form != CollisionShape::Kind::TriangleMesh && Overlap(inB, inA);
	}
	bool isTouching = false;
	ForEachPiece(inB, inA.Box(), [&](const CollisionShape& inPiece) {
		isTouching = isTouching || (inA.Form == CollisionShape::Kind::Capsule
		                                ? FindClosestPoint(inPiece, inA.Line).Distance <= inA.Radius
		                                : HasEdgeInside(inPiece, inA) || HasEdgeInside(inA, inPiece));
	});
	return isTouching;
}

} // namespace engine
