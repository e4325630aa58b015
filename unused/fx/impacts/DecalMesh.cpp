/*
 * Builds the mesh of projected decals. Add sends the surface's triangles through AddPieceOf, which
 * drops those facing away, clips the rest in the projector's box and appends the pieces in the
 * local space of the DecalSet; Lift then raises the new vertices. Projectors and vertices stay in
 * the same order, so RemoveOldest can cut both lists at the front. The rendered mesh changes only
 * with Update.
 */
#include "unused/fx/impacts/DecalMesh.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

#include <array>
#include <cmath>
#include <numeric>
#include <span>

using engine::Vector3;

namespace
{

const engine::Registration<DecalSet> DECAL_SET_REGISTRATION("DecalSet");

// In the projector's local space, where its box has the size 1.
using Polygon = std::vector<Vector3>;

float Along(const Vector3& inPoint, int inAxis)
{
	return inAxis == 0 ? inPoint.X : inAxis == 1 ? inPoint.Y : inPoint.Z;
}

// Clips the polygon at a plane across an axis. Keeps coordinates up to inLimit, or, if inSign is negative, from
// -inLimit.
void Clip(Polygon& ioPolygon, int inAxis, float inSign, float inLimit)
{
	Polygon kept;
	for (std::size_t i = 0; i < ioPolygon.size(); ++i)
	{
		const Vector3& here = ioPolygon[i];
		// Wraps around, so that the edge from the last corner to the first is clipped too.
		const Vector3& next = ioPolygon[(i + 1) % ioPolygon.size()];
		// Distance to the plane, positive on the kept side. With limit 0.5, corners at 0.2 and 0.8
		// give 0.3 and -0.3; the cut lies at 0.3 / 0.6, halfway, at 0.5.
		const float from = inLimit - inSign * Along(here, inAxis);
		const float to = inLimit - inSign * Along(next, inAxis);
		if (from >= 0.0f)
		{
			kept.push_back(here);
		}
		// The signs differ here, so the divisor below can't be zero.
		if ((from >= 0.0f) != (to >= 0.0f))
		{
			kept.push_back(here + (next - here) * (from / (from - to)));
		}
	}
	ioPolygon = std::move(kept);
}

void ClipToBox(Polygon& ioPolygon)
{
	for (const int axis : {0, 2})
	{
		Clip(ioPolygon, axis, 1.0f, 0.5f);
		Clip(ioPolygon, axis, -1.0f, 0.5f);
	}
	// The projector sits at the top of its box, so y runs from -1 to 0, while x and z run from
	// -0.5 to 0.5.
	Clip(ioPolygon, 1, 1.0f, 0.0f);
	Clip(ioPolygon, 1, -1.0f, 1.0f);
}

// Returns the barycentric coordinates of a point in a triangle.
Vector3 BarycentricCoordinates(const std::array<Vector3, 3>& inCorners, const Vector3& inPoint)
{
	// Each share is the area of the triangle between the point and the opposite edge, divided by
	// the whole area. The triangle must therefore have an area.
	const Vector3 face = Cross(inCorners[1] - inCorners[0], inCorners[2] - inCorners[0]);
	const auto share = [&](const Vector3& inFrom, const Vector3& inTo) {
		return Dot(Cross(inTo - inFrom, inPoint - inFrom), face) / face.SquaredLength();
	};
	const float second = share(inCorners[2], inCorners[0]);
	const float third = share(inCorners[0], inCorners[1]);
	return {1.0f - second - third, second, third};
}

// Moves the vertices off the surface. Vertices at the same position use their average normal, so that no gap opens at
// edges.
void Lift(std::span<engine::MeshVertex> outVertices, float inHeight)
{
	constexpr float SAME_PLACE = 1e-4f;
	// All directions are collected before any vertex moves, since moved vertices would no longer
	// match their neighbours by position. Where two faces meet at a right angle, both copies of a
	// corner move along the diagonal.
	std::vector<Vector3> ways;
	for (const engine::MeshVertex& vertex : outVertices)
	{
		Vector3 way;
		for (const engine::MeshVertex& other : outVertices)
		{
			way += Distance(vertex.Position, other.Position) < SAME_PLACE ? other.Normal : Vector3();
		}
		ways.push_back(way.Normalized());
	}
	for (std::size_t i = 0; i < ways.size(); ++i)
	{
		outVertices[i].Position += ways[i] * inHeight;
	}
}

} // namespace

void DecalSet::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_UVRectangles", &DecalSet::m_UVRectangles);
}

engine::MeshRenderer* DecalSet::Renderer() const
{
	return GetComponentInChildren<engine::MeshRenderer>();
}

engine::Rect DecalSet::UVRectangle(int inIndex) const
{
	// An empty list or an index past its end yields the whole texture. The index must not be
	// negative.
	return inIndex < UVRectangleCount() ? m_UVRectangles[static_cast<std::size_t>(inIndex)]
	                                    : engine::Rect{0.0f, 0.0f, 1.0f, 1.0f};
}

DecalsMesh::DecalsMesh(DecalSet& inDecals) : m_Decals(inDecals), m_Mesh(std::make_shared<engine::Mesh>())
{
	if (engine::MeshRenderer* renderer = inDecals.Renderer())
	{
		// The renderer shares this mesh object, so Update can refill it without assigning it
		// again.
		renderer->SetMesh(m_Mesh);
	}
}

void DecalsMesh::Add(DecalProjector inProjector, const DecalSurface& inSurface)
{
	const std::size_t before = m_Vertices.size();
	for (std::size_t i = 0; i + 2 < inSurface.Triangles.size(); i += 3)
	{
		AddPieceOf({inSurface.Triangles[i], inSurface.Triangles[i + 1], inSurface.Triangles[i + 2]}, inProjector,
		           inSurface);
	}
	// Zero if nothing lay in the box; RemoveOldest then erases no vertices.
	inProjector.VertexCount = m_Vertices.size() - before;
	Lift(std::span(m_Vertices).subspan(before), inProjector.MeshOffset);
	m_Projectors.push_back(inProjector);
}

void DecalsMesh::AddPieceOf(const std::array<std::uint32_t, 3>& inTriangle, const DecalProjector& inProjector,
                            const DecalSurface& inSurface)
{
	const auto corner = [&](std::size_t inCorner) {
		return inSurface.ToWorld.MultiplyPoint(inSurface.Vertices[inTriangle[inCorner]]);
	};
	const std::array<Vector3, 3> corners = {corner(0), corner(1), corner(2)};
	// Follows from the winding in world space, so the corner order decides which side can take a
	// decal.
	const Vector3 normal = Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalized();
	// A smaller cosine means a steeper face. A culling angle of 60 keeps faces whose cosine is
	// above 0.5; 90 keeps those turned towards the projector.
	if (Dot(normal, inProjector.Rotation.Up()) <= std::cos(inProjector.CullingAngle * engine::DEGREES_TO_RADIANS))
	{
		return;
	}
	const engine::Matrix4 toWorld =
	    engine::Matrix4::FromPose(inProjector.Position, inProjector.Rotation, inProjector.Scale);
	const engine::Matrix4 fromWorld = toWorld.Inverse();
	Polygon polygon;
	for (const Vector3& each : corners)
	{
		polygon.push_back(fromWorld.MultiplyPoint(each));
	}
	// May leave nothing, in which case the loop at the end adds no vertices.
	ClipToBox(polygon);
	const engine::Matrix4 toDecals = m_Decals->Holder().LocalToWorld().Inverse();
	const engine::Rect& area = inProjector.UVRectangle;
	const auto add = [&](const Vector3& inPoint) {
		const Vector3 place = toWorld.MultiplyPoint(inPoint);
		engine::MeshVertex vertex;
		vertex.Position = toDecals.MultiplyPoint(place);
		vertex.Normal = toDecals.MultiplyDirection(normal).Normalized();
		// Maps the box from -0.5..0.5 to the area: with X 0.5 and Width 0.5, the centre gets 0.75.
		vertex.Uv = {area.X + (inPoint.X + 0.5f) * area.Width, area.Y + (inPoint.Z + 0.5f) * area.Height};
		vertex.Color = inProjector.AddedLight.ToBytes();
		if (!inSurface.LightmapUvs.empty())
		{
			// Clipping creates corners that the surface doesn't have, so their lightmap
			// coordinates are blended from the three original ones. Point and corners must both be
			// in world space.
			const Vector3 shares = BarycentricCoordinates(corners, place);
			vertex.LightmapUv = inSurface.LightmapUvs[inTriangle[0]] * shares.X +
			                    inSurface.LightmapUvs[inTriangle[1]] * shares.Y +
			                    inSurface.LightmapUvs[inTriangle[2]] * shares.Z;
		}
		m_Vertices.push_back(vertex);
	};
	// Splits the polygon into a fan, which works because a clipped triangle stays convex. Five
	// corners give the triangles 0-1-2, 0-2-3 and 0-3-4, nine vertices in all.
	for (std::size_t end = 2; end < polygon.size(); ++end)
	{
		add(polygon[0]);
		add(polygon[end - 1]);
		add(polygon[end]);
	}
}

void DecalsMesh::RemoveOldest()
{
	// There must be a projector; CreateDecal checks this before its call.
	m_Vertices.erase(m_Vertices.begin(),
	                 m_Vertices.begin() + static_cast<std::ptrdiff_t>(m_Projectors.front().VertexCount));
	m_Projectors.erase(m_Projectors.begin());
}

void DecalsMesh::Update()
{
	std::vector<engine::MeshVertex> vertices = m_Vertices;
	std::vector<std::uint32_t> indices(vertices.size());
	// Triangles share no vertices, so the indices simply count up.
	std::iota(indices.begin(), indices.end(), 0u);
	m_Mesh->SetGeometry(vertices, indices);
}
