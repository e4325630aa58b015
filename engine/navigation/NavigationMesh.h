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

// Whom a navigation mesh is made for, and how fine it is. The defaults fit the capsule of a grown human.
struct NavigationBuildSettings
{
	float Radius = 0.35f;
	float Height = 1.9f;
	float StepOffset = 0.3f;
	float SlopeLimit = 45.0f; // degrees
	float CellSize = 0.15f;
	float CellHeight = 0.1f;
};

// A place on the mesh.
struct NavigationPoint
{
	int Polygon = -1;
	Vector3 Position;
};

// The ground that a character can walk on, as convex polygons with ways between them. Ground that cannot be reached
// from the largest connected part, such as roofs and table tops, counts as none. Where one can only drop down to that
// part, a way begins, but none ends.
class NavigationMesh
{
public:
	// The triangles show their front, the walkable side, clockwise. None when nothing can be walked on.
	static std::shared_ptr<NavigationMesh> Build(const CollisionMesh& inGround,
	                                             const NavigationBuildSettings& inSettings);
	~NavigationMesh();
	NavigationMesh(const NavigationMesh&) = delete;
	NavigationMesh& operator=(const NavigationMesh&) = delete;

	// The nearest place within a box of that half size around the position.
	std::optional<NavigationPoint> FindNearest(const Vector3& inPosition, const Vector3& inReach) const;
	// The same for somebody who stands there and wants to go.
	std::optional<NavigationPoint> FindStart(const Vector3& inPosition, const Vector3& inReach) const;
	// Whether one can walk straight there without leaving the mesh.
	bool CanWalkStraight(const NavigationPoint& inFrom, const Vector3& inTo) const;

	// The way into a neighbouring polygon: an edge, seen by who walks through it.
	struct Portal
	{
		int To;
		Vector3 Left;
		Vector3 Right;
	};
	struct Crossing
	{
		int Link; // among all links
		bool IsFromEnd;
	};
	struct Polygon
	{
		std::vector<Portal> Portals;
		std::vector<Crossing> Crossings; // that begin on it
		std::vector<Vector3> Corners;
		int Island = 0;
		bool IsReachable = false;
	};
	const std::vector<Polygon>& Polygons() const { return m_Polygons; }

	// Joins the link's two ends to the ground near them; false when one of them has none.
	bool AddLink(NavigationLink& inLink);
	void RemoveLink(NavigationLink& inLink);
	struct LinkEnds
	{
		NavigationLink* Link; // leaves the mesh before it dies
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
