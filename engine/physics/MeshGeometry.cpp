#include "engine/physics/MeshGeometry.h"

#include "engine/core/Log.h"
#include "engine/physics/BulletMaths.h"
#include "engine/physics/Collider.h"

#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <LinearMath/btConvexHullComputer.h>

#include <map>

namespace engine
{

namespace
{

// Collision margin: Bullet keeps moving bodies this far above a surface.
constexpr float SURFACE_MARGIN = 0.005f;

class TriangleVisitor final : public btTriangleCallback
{
public:
	explicit TriangleVisitor(const std::function<void(const TriangleCorners&)>& inVisit) : m_Visit(inVisit) {}

	void processTriangle(btVector3* inTriangle, int, int) override
	{
		m_Visit({FromBullet(inTriangle[0]), FromBullet(inTriangle[1]), FromBullet(inTriangle[2])});
	}

private:
	const std::function<void(const TriangleCorners&)>& m_Visit;
};

class NearestFront final : public btTriangleRaycastCallback
{
public:
	NearestFront(const btVector3& inFrom, const btVector3& inTo)
	    : btTriangleRaycastCallback(inFrom, inTo, kF_FilterBackfaces)
	{
	}

	btScalar reportHit(const btVector3& inNormal, btScalar inFraction, int, int) override
	{
		Hit = {inFraction, FromBullet(inNormal)};
		return inFraction;
	}

	std::optional<MeshGeometry::SurfaceHit> Hit;
};

} // namespace

std::shared_ptr<const MeshGeometry> MeshGeometry::Get(const std::shared_ptr<const CollisionMesh>& inMesh,
                                                      bool inIsConvex)
{
	struct Entry
	{
		std::weak_ptr<const CollisionMesh> Mesh; // detects a new mesh at a reused address
		std::weak_ptr<const MeshGeometry> Geometry;
	};
	static std::map<std::pair<const CollisionMesh*, bool>, Entry> known;

	Entry& entry = known[{inMesh.get(), inIsConvex}];
	std::shared_ptr<const MeshGeometry> geometry = entry.Geometry.lock();
	if (geometry == nullptr || entry.Mesh.expired())
	{
		geometry = std::make_shared<const MeshGeometry>(*inMesh, inIsConvex);
		entry = {inMesh, geometry};
		std::erase_if(known, [](const auto& inKnown) { return inKnown.second.Geometry.expired(); });
	}
	return geometry;
}

MeshGeometry::MeshGeometry(const CollisionMesh& inMesh, bool inIsConvex)
{
	inIsConvex ? TakeHull(inMesh) : TakeSurface(inMesh);
	if (!m_Vertices.empty())
	{
		m_Box = {m_Vertices.front(), {}};
	}
	for (const Vector3& vertex : m_Vertices)
	{
		m_Box.Encapsulate(vertex);
	}
	if (inIsConvex || IsEmpty())
	{
		return;
	}
	m_Arrays = std::make_unique<btTriangleIndexVertexArray>(
	    static_cast<int>(TriangleCount()), m_Triangles.data(), static_cast<int>(3 * sizeof(int)),
	    static_cast<int>(m_Vertices.size()), &m_Vertices.front().X, static_cast<int>(sizeof(Vector3)));
	m_Shape = std::make_unique<btBvhTriangleMeshShape>(m_Arrays.get(), true);
	m_Shape->setMargin(SURFACE_MARGIN);
}

MeshGeometry::~MeshGeometry() = default;

void MeshGeometry::TakeSurface(const CollisionMesh& inMesh)
{
	m_Vertices = inMesh.Vertices;
	const auto isVertex = [&](int inIndex) { return inIndex >= 0 && inIndex < static_cast<int>(m_Vertices.size()); };
	for (std::size_t i = 0; i + 2 < inMesh.Triangles.size(); i += 3)
	{
		const int* corners = &inMesh.Triangles[i];
		if (!isVertex(corners[0]) || !isVertex(corners[1]) || !isVertex(corners[2]))
		{
			Log::Error("Triangle {} of a collision mesh refers to a missing vertex, the mesh has {}", i / 3,
			           m_Vertices.size());
			continue;
		}
		m_Triangles.insert(m_Triangles.end(), corners, corners + 3);
	}
}

void MeshGeometry::TakeHull(const CollisionMesh& inMesh)
{
	if (inMesh.Vertices.size() < 4)
	{
		Log::Error("A convex collision mesh needs at least 4 vertices, but has {}", inMesh.Vertices.size());
		return;
	}
	btConvexHullComputer hull;
	hull.compute(&inMesh.Vertices.front().X, sizeof(Vector3), static_cast<int>(inMesh.Vertices.size()), 0.0f, 0.0f);
	for (int i = 0; i < hull.vertices.size(); ++i)
	{
		m_Vertices.push_back(FromBullet(hull.vertices[i]));
	}
	for (int i = 0; i < hull.faces.size(); ++i)
	{
		// Triangle fan. The order of the vertices makes front faces point outward.
		const btConvexHullComputer::Edge* first = &hull.edges[hull.faces[i]];
		const btConvexHullComputer::Edge* edge = first->getNextEdgeOfFace();
		for (; edge->getTargetVertex() != first->getSourceVertex(); edge = edge->getNextEdgeOfFace())
		{
			m_Triangles.insert(m_Triangles.end(),
			                   {first->getSourceVertex(), edge->getSourceVertex(), edge->getTargetVertex()});
		}
	}
}

TriangleCorners MeshGeometry::Triangle(std::size_t inIndex) const
{
	const int* corners = &m_Triangles[3 * inIndex];
	return {m_Vertices[corners[0]], m_Vertices[corners[1]], m_Vertices[corners[2]]};
}

void MeshGeometry::ForEachTriangle(const Bounds& inNear,
                                   const std::function<void(const TriangleCorners&)>& inVisit) const
{
	TriangleVisitor visitor(inVisit);
	m_Shape->processAllTriangles(&visitor, ToBullet(inNear.Min()), ToBullet(inNear.Max()));
}

std::optional<MeshGeometry::SurfaceHit> MeshGeometry::CastRay(const Vector3& inFrom, const Vector3& inTo) const
{
	NearestFront nearest(ToBullet(inFrom), ToBullet(inTo));
	m_Shape->performRaycast(&nearest, nearest.m_from, nearest.m_to);
	return nearest.Hit;
}

} // namespace engine
