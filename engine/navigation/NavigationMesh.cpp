#include "engine/navigation/NavigationMesh.h"

#include "engine/core/Log.h"
#include "engine/maths/Scalar.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/physics/Collider.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <stdexcept>

namespace engine
{

namespace
{

constexpr unsigned short WALKABLE = 1; // every polygon
constexpr unsigned short REACHABLE = 2;
constexpr unsigned short WAY_OUT = 4; // the largest component can be reached from here
constexpr int MAXIMAL_CORNERS = DT_VERTS_PER_POLYGON;

// Accurate near corners, yet few polygons.
constexpr float MAXIMAL_EDGE_ERROR = 1.1f;     // cells
constexpr int SMALLEST_REGION = 8 * 8;         // cells
constexpr int REGION_TO_MERGE_BELOW = 20 * 20; // cells

template <class T>
using Freed = std::unique_ptr<T, void (*)(T*)>;

struct BuiltPolygons
{
	Freed<rcPolyMesh> Mesh{rcAllocPolyMesh(), rcFreePolyMesh};
	Freed<rcPolyMeshDetail> Heights{rcAllocPolyMeshDetail(), rcFreePolyMeshDetail};
};

// Disables Recast's log and timers. Errors show in the return values.
class QuietContext final : public rcContext
{
public:
	QuietContext() : rcContext(false) {}
};

rcConfig Configure(const CollisionMesh& inGround, const NavigationBuildSettings& inSettings)
{
	rcConfig config{};
	config.cs = inSettings.CellSize;
	config.ch = inSettings.CellHeight;
	config.walkableSlopeAngle = inSettings.SlopeLimit;
	config.walkableHeight = static_cast<int>(std::ceil(inSettings.Height / config.ch));
	config.walkableClimb = static_cast<int>(std::floor(inSettings.StepOffset / config.ch + 0.01f));
	config.walkableRadius = static_cast<int>(std::ceil(inSettings.Radius / config.cs - 0.01f));
	config.maxSimplificationError = MAXIMAL_EDGE_ERROR;
	config.minRegionArea = SMALLEST_REGION;
	config.mergeRegionArea = REGION_TO_MERGE_BELOW;
	config.maxVertsPerPoly = MAXIMAL_CORNERS;
	rcCalcBounds(&inGround.Vertices.front().X, static_cast<int>(inGround.Vertices.size()), config.bmin, config.bmax);
	// Recast rounds heights up. This offset keeps floors at multiples of 0.1 m, which most are, at their height.
	config.bmin[1] -= config.ch * 0.9f;
	rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);
	return config;
}

bool BuildPolygons(const CollisionMesh& inGround, const rcConfig& inConfig, BuiltPolygons& outPolygons)
{
	QuietContext context;
	const float* const vertices = &inGround.Vertices.front().X;
	const int vertexCount = static_cast<int>(inGround.Vertices.size());
	const int triangleCount = static_cast<int>(inGround.Triangles.size() / 3);

	const Freed<rcHeightfield> solid(rcAllocHeightfield(), rcFreeHeightField);
	std::vector<unsigned char> areas(static_cast<std::size_t>(triangleCount), 0);
	rcMarkWalkableTriangles(&context, inConfig.walkableSlopeAngle, vertices, vertexCount, inGround.Triangles.data(),
	                        triangleCount, areas.data());
	if (!rcCreateHeightfield(&context, *solid, inConfig.width, inConfig.height, inConfig.bmin, inConfig.bmax,
	                         inConfig.cs, inConfig.ch) ||
	    !rcRasterizeTriangles(&context, vertices, vertexCount, inGround.Triangles.data(), areas.data(), triangleCount,
	                          *solid, inConfig.walkableClimb))
	{
		return false;
	}
	rcFilterLowHangingWalkableObstacles(&context, inConfig.walkableClimb, *solid);
	rcFilterLedgeSpans(&context, inConfig.walkableHeight, inConfig.walkableClimb, *solid);
	rcFilterWalkableLowHeightSpans(&context, inConfig.walkableHeight, *solid);

	const Freed<rcCompactHeightfield> open(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
	const Freed<rcContourSet> contours(rcAllocContourSet(), rcFreeContourSet);
	return rcBuildCompactHeightfield(&context, inConfig.walkableHeight, inConfig.walkableClimb, *solid, *open) &&
	       rcErodeWalkableArea(&context, inConfig.walkableRadius, *open) && rcBuildDistanceField(&context, *open) &&
	       rcBuildRegions(&context, *open, 0, inConfig.minRegionArea, inConfig.mergeRegionArea) &&
	       rcBuildContours(&context, *open, inConfig.maxSimplificationError, 0, *contours) &&
	       rcBuildPolyMesh(&context, *contours, inConfig.maxVertsPerPoly, *outPolygons.Mesh) &&
	       rcBuildPolyMeshDetail(&context, *outPolygons.Mesh, *open, inConfig.cs * 8.0f, inConfig.ch * 1.5f,
	                             *outPolygons.Heights);
}

std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)>
MakeDetourMesh(const BuiltPolygons& inPolygons, const rcConfig& inConfig, const NavigationBuildSettings& inSettings)
{
	rcPolyMesh& mesh = *inPolygons.Mesh;
	std::fill_n(mesh.flags, mesh.npolys, WALKABLE);
	std::fill_n(mesh.areas, mesh.npolys, static_cast<unsigned char>(0));

	dtNavMeshCreateParams parameters{};
	parameters.verts = mesh.verts;
	parameters.vertCount = mesh.nverts;
	parameters.polys = mesh.polys;
	parameters.polyAreas = mesh.areas;
	parameters.polyFlags = mesh.flags;
	parameters.polyCount = mesh.npolys;
	parameters.nvp = mesh.nvp;
	parameters.detailMeshes = inPolygons.Heights->meshes;
	parameters.detailVerts = inPolygons.Heights->verts;
	parameters.detailVertsCount = inPolygons.Heights->nverts;
	parameters.detailTris = inPolygons.Heights->tris;
	parameters.detailTriCount = inPolygons.Heights->ntris;
	parameters.walkableHeight = inSettings.Height;
	parameters.walkableRadius = inSettings.Radius;
	parameters.walkableClimb = inSettings.StepOffset;
	std::copy_n(mesh.bmin, 3, parameters.bmin);
	std::copy_n(mesh.bmax, 3, parameters.bmax);
	parameters.cs = inConfig.cs;
	parameters.ch = inConfig.ch;
	parameters.buildBvTree = true;

	Freed<dtNavMesh> result(dtAllocNavMesh(), dtFreeNavMesh);
	unsigned char* data = nullptr;
	int size = 0;
	if (!dtCreateNavMeshData(&parameters, &data, &size) || dtStatusFailed(result->init(data, size, DT_TILE_FREE_DATA)))
	{
		dtFree(data);
		result.reset();
	}
	return result;
}

// Positive if the point lies to the left of the direction, seen from above.
float SideOf(const Vector3& inWay, const Vector3& inPoint)
{
	return inWay.X * inPoint.Z - inWay.Z * inPoint.X;
}

} // namespace

NavigationMesh::NavigationMesh() : m_Mesh(nullptr, dtFreeNavMesh), m_Query(dtAllocNavMeshQuery(), dtFreeNavMeshQuery)
{
}

NavigationMesh::~NavigationMesh() = default;

std::shared_ptr<NavigationMesh> NavigationMesh::Build(const CollisionMesh& inGround,
                                                      const NavigationBuildSettings& inSettings)
{
	if (inGround.Vertices.empty() || inGround.Triangles.empty())
	{
		return nullptr;
	}
	const rcConfig config = Configure(inGround, inSettings);
	BuiltPolygons polygons;
	if (!BuildPolygons(inGround, config, polygons) || polygons.Mesh->npolys == 0)
	{
		return nullptr;
	}
	const std::shared_ptr<NavigationMesh> result(new NavigationMesh);
	result->m_Mesh = MakeDetourMesh(polygons, config, inSettings);
	if (result->m_Mesh == nullptr || dtStatusFailed(result->m_Query->init(result->m_Mesh.get(), 256)))
	{
		return nullptr;
	}
	result->ReadPolygons();
	result->FindIslands();
	result->UpdateReachable();
	return result;
}

void NavigationMesh::ReadPolygons()
{
	const dtMeshTile& tile = *std::as_const(*m_Mesh).getTile(0);
	m_Polygons.resize(static_cast<std::size_t>(tile.header->polyCount));
	for (std::size_t i = 0; i < m_Polygons.size(); ++i)
	{
		const dtPoly& source = tile.polys[i];
		Polygon& polygon = m_Polygons[i];
		Vector3 middle;
		for (int corner = 0; corner < source.vertCount; ++corner)
		{
			const float* const place = &tile.verts[source.verts[corner] * 3];
			polygon.Corners.push_back({place[0], place[1], place[2]});
			middle += polygon.Corners.back() / static_cast<float>(source.vertCount);
		}
		for (int edge = 0; edge < source.vertCount; ++edge)
		{
			const int neighbour = source.neis[edge];
			if (neighbour == 0 || (neighbour & DT_EXT_LINK) != 0)
			{
				continue;
			}
			const Vector3& a = polygon.Corners[static_cast<std::size_t>(edge)];
			const Vector3& b = polygon.Corners[static_cast<std::size_t>((edge + 1) % source.vertCount)];
			const bool isLeft = SideOf((a + b) * 0.5f - middle, a - middle) > 0.0f;
			polygon.Portals.push_back({neighbour - 1, isLeft ? a : b, isLeft ? b : a});
		}
	}
}

void NavigationMesh::FindIslands()
{
	std::vector<float> areas;
	std::vector<int> waiting;
	for (Polygon& polygon : m_Polygons)
	{
		polygon.Island = -1;
	}
	for (std::size_t first = 0; first < m_Polygons.size(); ++first)
	{
		if (m_Polygons[first].Island >= 0)
		{
			continue;
		}
		const int island = static_cast<int>(areas.size());
		areas.push_back(0.0f);
		waiting.assign(1, static_cast<int>(first));
		m_Polygons[first].Island = island;
		while (!waiting.empty())
		{
			const Polygon& polygon = m_Polygons[static_cast<std::size_t>(waiting.back())];
			waiting.pop_back();
			for (std::size_t corner = 2; corner < polygon.Corners.size(); ++corner)
			{
				areas.back() += std::abs(SideOf(polygon.Corners[corner - 1] - polygon.Corners[0],
				                                polygon.Corners[corner] - polygon.Corners[0]));
			}
			for (const Portal& portal : polygon.Portals)
			{
				Polygon& neighbour = m_Polygons[static_cast<std::size_t>(portal.To)];
				if (neighbour.Island < 0)
				{
					neighbour.Island = island;
					waiting.push_back(portal.To);
				}
			}
		}
	}
	m_IslandCount = static_cast<int>(areas.size());
	m_MainIsland = static_cast<int>(std::max_element(areas.begin(), areas.end()) - areas.begin());
}

// Which islands (connected components) links join to the largest one: with inLeadThere those that can be reached from
// it, otherwise those from which it can be reached.
std::vector<bool> NavigationMesh::FindJoinedIslands(bool inLeadThere) const
{
	std::vector<bool> isJoined(static_cast<std::size_t>(m_IslandCount), false);
	isJoined[static_cast<std::size_t>(m_MainIsland)] = true;
	const auto islandOf = [this](const NavigationPoint& inEnd) {
		return static_cast<std::size_t>(m_Polygons[static_cast<std::size_t>(inEnd.Polygon)].Island);
	};
	for (bool hasGrown = true; hasGrown;)
	{
		hasGrown = false;
		for (const LinkEnds& link : m_Links)
		{
			const std::size_t near = islandOf(inLeadThere ? link.Start : link.End);
			const std::size_t far = islandOf(inLeadThere ? link.End : link.Start);
			if (isJoined[near] != isJoined[far] && (isJoined[near] || !link.Link->IsOneWay()))
			{
				isJoined[near] = isJoined[far] = hasGrown = true;
			}
		}
	}
	return isJoined;
}

void NavigationMesh::UpdateReachable()
{
	const std::vector<bool> isReachable = FindJoinedIslands(true);
	const std::vector<bool> isWayOut = FindJoinedIslands(false);
	const dtPolyRef base = m_Mesh->getPolyRefBase(std::as_const(*m_Mesh).getTile(0));
	for (std::size_t i = 0; i < m_Polygons.size(); ++i)
	{
		Polygon& polygon = m_Polygons[i];
		polygon.IsReachable = isReachable[static_cast<std::size_t>(polygon.Island)];
		const int flags = WALKABLE | (polygon.IsReachable ? REACHABLE : 0) |
		                  (isWayOut[static_cast<std::size_t>(polygon.Island)] ? WAY_OUT : 0);
		m_Mesh->setPolyFlags(base | static_cast<dtPolyRef>(i), static_cast<unsigned short>(flags));
	}
}

std::optional<NavigationPoint> NavigationMesh::FindNearest(const Vector3& inPosition, const Vector3& inReach) const
{
	return FindNearest(inPosition, inReach, REACHABLE);
}

std::optional<NavigationPoint> NavigationMesh::FindStart(const Vector3& inPosition, const Vector3& inReach) const
{
	return FindNearest(inPosition, inReach, REACHABLE | WAY_OUT);
}

std::optional<NavigationPoint> NavigationMesh::FindNearest(const Vector3& inPosition, const Vector3& inReach,
                                                           int inFlags) const
{
	dtQueryFilter filter;
	filter.setIncludeFlags(static_cast<unsigned short>(inFlags));
	dtPolyRef found = 0;
	NavigationPoint point;
	if (!inPosition.IsFinite() ||
	    dtStatusFailed(m_Query->findNearestPoly(&inPosition.X, &inReach.X, &filter, &found, &point.Position.X)) ||
	    found == 0)
	{
		return std::nullopt;
	}
	// The library compares bounding boxes, so the polygon itself may be farther away.
	const Vector3 way = point.Position - inPosition;
	if (std::abs(way.X) > inReach.X || std::abs(way.Y) > inReach.Y || std::abs(way.Z) > inReach.Z)
	{
		return std::nullopt;
	}
	point.Polygon = static_cast<int>(m_Mesh->decodePolyIdPoly(found));
	return point;
}

bool NavigationMesh::CanWalkStraight(const NavigationPoint& inFrom, const Vector3& inTo) const
{
	const dtQueryFilter filter;
	const dtPolyRef base = m_Mesh->getPolyRefBase(std::as_const(*m_Mesh).getTile(0));
	float free = 0.0f;
	Vector3 normal;
	int count = 0;
	dtPolyRef passed[64];
	const dtStatus status = m_Query->raycast(base | static_cast<dtPolyRef>(inFrom.Polygon), &inFrom.Position.X, &inTo.X,
	                                         &filter, &free, &normal.X, passed, &count, 64);
	return dtStatusSucceed(status) && free > 1.0f;
}

bool NavigationMesh::AddLink(NavigationLink& inLink)
{
	// An end may lie on a sill or ledge that only this link makes reachable, so any walkable ground will do.
	constexpr Vector3 REACH{0.6f, 1.0f, 0.6f};
	const auto start = FindNearest(inLink.StartPoint(), REACH, WALKABLE);
	const auto end = FindNearest(inLink.EndPoint(), REACH, WALKABLE);
	if (!start || !end)
	{
		return false;
	}
	m_Links.push_back({&inLink, *start, *end});
	UpdateLinks();
	return true;
}

void NavigationMesh::RemoveLink(NavigationLink& inLink)
{
	if (std::erase_if(m_Links, [&](const LinkEnds& inEnds) { return inEnds.Link == &inLink; }) != 0)
	{
		UpdateLinks();
	}
}

void NavigationMesh::UpdateLinks()
{
	for (Polygon& polygon : m_Polygons)
	{
		polygon.Crossings.clear();
	}
	for (std::size_t i = 0; i < m_Links.size(); ++i)
	{
		const LinkEnds& link = m_Links[i];
		m_Polygons[static_cast<std::size_t>(link.Start.Polygon)].Crossings.push_back({static_cast<int>(i), false});
		if (!link.Link->IsOneWay())
		{
			m_Polygons[static_cast<std::size_t>(link.End.Polygon)].Crossings.push_back({static_cast<int>(i), true});
		}
	}
	UpdateReachable();
}

} // namespace engine
