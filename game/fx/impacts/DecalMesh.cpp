#include "game/fx/impacts/DecalMesh.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

#include <numeric>

using engine::Vector3;

namespace
{

const engine::Registration<DecalSet> DECAL_SET_REGISTRATION("DecalSet");

// In a projector's own space, which is one unit large.
using Polygon = std::vector<Vector3>;

float Along(const Vector3& inPoint, int inAxis)
{
	return inAxis == 0 ? inPoint.X : inAxis == 1 ? inPoint.Y : inPoint.Z;
}

// Keeps what lies on the inner side of a limit: below it, or above it when the sign is negative.
void Clip(Polygon& ioPolygon, int inAxis, float inSign, float inLimit)
{
	Polygon kept;
	for (std::size_t i = 0; i < ioPolygon.size(); ++i)
	{
		const Vector3& here = ioPolygon[i];
		const Vector3& next = ioPolygon[(i + 1) % ioPolygon.size()];
		const float from = inLimit - inSign * Along(here, inAxis);
		const float to = inLimit - inSign * Along(next, inAxis);
		if (from >= 0.0f)
		{
			kept.push_back(here);
		}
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
	Clip(ioPolygon, 1, 1.0f, 0.0f);
	Clip(ioPolygon, 1, -1.0f, 1.0f);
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
	return inIndex < UVRectangleCount() ? m_UVRectangles[static_cast<std::size_t>(inIndex)]
	                                    : engine::Rect{0.0f, 0.0f, 1.0f, 1.0f};
}

DecalsMesh::DecalsMesh(DecalSet& inDecals) : m_Decals(inDecals), m_Mesh(std::make_shared<engine::Mesh>())
{
	if (engine::MeshRenderer* renderer = inDecals.Renderer())
	{
		renderer->SetMesh(m_Mesh);
	}
}

void DecalsMesh::Add(DecalProjector inProjector, const DecalSurface& inSurface)
{
	const engine::Matrix4 toWorld =
	    engine::Matrix4::FromPose(inProjector.Position, inProjector.Rotation, inProjector.Scale);
	const engine::Matrix4 fromSurface = toWorld.Inverse() * inSurface.ToWorld;
	const engine::Matrix4 toDecals = m_Decals->Holder().LocalToWorld().Inverse();
	const float steepest = std::cos(inProjector.CullingAngle * engine::DEGREES_TO_RADIANS);
	const engine::Rect& area = inProjector.UVRectangle;
	for (std::size_t i = 0; i + 2 < inSurface.Triangles.size(); i += 3)
	{
		const auto corner = [&](std::size_t inCorner) -> const Vector3& {
			return inSurface.Vertices[inSurface.Triangles[i + inCorner]];
		};
		const Vector3 first = inSurface.ToWorld.MultiplyPoint(corner(0));
		const Vector3 normal = Cross(inSurface.ToWorld.MultiplyPoint(corner(1)) - first,
		                             inSurface.ToWorld.MultiplyPoint(corner(2)) - first)
		                           .Normalized();
		if (Dot(normal, inProjector.Rotation.Up()) <= steepest)
		{
			continue;
		}
		Polygon polygon = {fromSurface.MultiplyPoint(corner(0)), fromSurface.MultiplyPoint(corner(1)),
		                   fromSurface.MultiplyPoint(corner(2))};
		ClipToBox(polygon);
		const auto add = [&](const Vector3& inPoint) {
			engine::MeshVertex vertex;
			vertex.Position = toDecals.MultiplyPoint(toWorld.MultiplyPoint(inPoint) + normal * inProjector.MeshOffset);
			vertex.Normal = toDecals.MultiplyDirection(normal).Normalized();
			vertex.Uv = {area.X + (inPoint.X + 0.5f) * area.Width, area.Y + (inPoint.Z + 0.5f) * area.Height};
			m_Vertices.push_back(vertex);
			++inProjector.VertexCount;
		};
		for (std::size_t end = 2; end < polygon.size(); ++end)
		{
			add(polygon[0]);
			add(polygon[end - 1]);
			add(polygon[end]);
		}
	}
	m_Projectors.push_back(inProjector);
}

void DecalsMesh::RemoveOldest()
{
	m_Vertices.erase(m_Vertices.begin(),
	                 m_Vertices.begin() + static_cast<std::ptrdiff_t>(m_Projectors.front().VertexCount));
	m_Projectors.erase(m_Projectors.begin());
}

void DecalsMesh::Update()
{
	std::vector<engine::MeshVertex> vertices = m_Vertices;
	std::vector<std::uint32_t> indices(vertices.size());
	std::iota(indices.begin(), indices.end(), 0u);
	m_Mesh->SetGeometry(vertices, indices);
}
