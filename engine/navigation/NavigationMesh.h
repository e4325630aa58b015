#pragma once

#include "engine/maths/Vector.h"

#include <memory>
#include <optional>
#include <vector>

class dtNavMesh;
class dtNavMeshQuery;

namespace engine
{

class NavigationLink;
struct CollisionMesh;

// The agent size that a navigation mesh is built for, and its resolution, in metres. The defaults fit an adult human's
// capsule.
struct NavigationBuildSettings
{
	float Radius = 0.35f;
	float Height = 1.9f;
	float StepOffset = 0.3f;
	float SlopeLimit = 45.0f; // degrees
	float CellSize = 0.15f;
	float CellHeight = 0.1f;
};

// A position on the navigation mesh.
struct NavigationPoint
{
	int Polygon = -1;
	Vector3 Position;
};

// Navigation mesh: the walkable ground as convex polygons, connected by portals and off-mesh links. Ground that can't
// be reached from the largest connected component, such as roofs and table tops, is ignored. Where characters can only
// drop down to that component, paths can start, but not end.
class NavigationMesh
{
public:
	// Triangles are clockwise seen from their front, the walkable side. Returns nullptr if nothing is walkable.
	static std::shared_ptr<NavigationMesh> Build(const CollisionMesh& inGround,
	                                             const NavigationBuildSettings& inSettings);
	~NavigationMesh();
	NavigationMesh(const NavigationMesh&) = delete;
	NavigationMesh& operator=(const NavigationMesh&) = delete;

	// Returns the nearest reachable position in a box with the half extents inReach.
	std::optional<NavigationPoint> FindNearest(const Vector3& inPosition, const Vector3& inReach) const;
	// Like FindNearest, but for the start of a path: also accepts ground that can only be left.
	std::optional<NavigationPoint> FindStart(const Vector3& inPosition, const Vector3& inReach) const;
	// Whether the straight line to inTo stays on the mesh.
	bool CanWalkStraight(const NavigationPoint& inFrom, const Vector3& inTo) const;

	// The shared edge with a neighbouring polygon. Left and right are as seen when walking through it.
	struct Portal
	{
		int To;
		Vector3 Left;
		Vector3 Right;
	};
	struct Crossing
	{
		int Link; // index in Links()
		bool IsFromEnd;
	};
	struct Polygon
	{
		std::vector<Portal> Portals;
		std::vector<Crossing> Crossings; // that start on this polygon
		std::vector<Vector3> Corners;
		int Island = 0;
		bool IsReachable = false;
	};
	const std::vector<Polygon>& Polygons() const { return m_Polygons; }

	// Connects both ends of the link to the ground near them. Returns false if an end has no ground.
	bool AddLink(NavigationLink& inLink);
	void RemoveLink(NavigationLink& inLink);
	struct LinkEnds
	{
		NavigationLink* Link; // removed from the mesh before it is destroyed
		NavigationPoint Start;
		NavigationPoint End;
	};
	const std::vector<LinkEnds>& Links() const { return m_Links; }

private:
	NavigationMesh();
	void ReadPolygons();
	void FindIslands();
	void UpdateLinks();
	void UpdateReachable();
	std::vector<bool> FindJoinedIslands(bool inLeadThere) const;
	std::optional<NavigationPoint> FindNearest(const Vector3& inPosition, const Vector3& inReach, int inFlags) const;

	std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> m_Mesh;
	std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> m_Query;
	std::vector<Polygon> m_Polygons;
	std::vector<LinkEnds> m_Links;
	int m_MainIsland = 0;
	int m_IslandCount = 0;
};

} // namespace engine
