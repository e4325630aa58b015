#pragma once

#include "engine/maths/Shapes.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

class btBvhTriangleMeshShape;
class btTriangleIndexVertexArray;

namespace engine
{

struct CollisionMesh;

using TriangleCorners = std::array<Vector3, 3>;

// Triangles of a collision mesh, with a bounding volume hierarchy, or of its convex hull. Unscaled; all colliders of a
// mesh share it.
class MeshGeometry
{
public:
	static std::shared_ptr<const MeshGeometry> Get(const std::shared_ptr<const CollisionMesh>& inMesh, bool inIsConvex);

	MeshGeometry(const CollisionMesh& inMesh, bool inIsConvex);
	~MeshGeometry();

	bool IsEmpty() const { return m_Triangles.empty(); }
	const Bounds& Box() const { return m_Box; }
	const std::vector<Vector3>& Vertices() const { return m_Vertices; }
	std::size_t TriangleCount() const { return m_Triangles.size() / 3; }
	TriangleCorners Triangle(std::size_t inIndex) const;

	// The functions below are for meshes that are not convex.
	btBvhTriangleMeshShape* BulletShape() const { return m_Shape.get(); }
	void ForEachTriangle(const Bounds& inNear, const std::function<void(const TriangleCorners&)>& inVisit) const;

	struct SurfaceHit
	{
		float Fraction;
		Vector3 Normal;
	};
	// Returns the first front face hit; ignores back faces.
	std::optional<SurfaceHit> CastRay(const Vector3& inFrom, const Vector3& inTo) const;

private:
	void TakeSurface(const CollisionMesh& inMesh);
	void TakeHull(const CollisionMesh& inMesh);

	std::vector<Vector3> m_Vertices;
	std::vector<int> m_Triangles;
	Bounds m_Box;
	std::unique_ptr<btTriangleIndexVertexArray> m_Arrays;
	std::unique_ptr<btBvhTriangleMeshShape> m_Shape;
};

} // namespace engine
