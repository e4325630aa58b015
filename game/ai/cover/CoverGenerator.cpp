/*
 * Turns the border of the walkable mesh into cover points and sorts them, with those already in
 * the scene, into groups. FindSpots samples the outer edges and keeps places with shelter,
 * headroom and enough spacing. Find creates covers there, tries to pair each with a linked one,
 * and passes the whole collection to Group. Grouping has to come last, because near covers and
 * neighbouring groups are worked out from the finished sets.
 */
#include "game/ai/cover/CoverGenerator.h"

#include "engine/core/Scene.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/PathObstacle.h"
#include "game/ai/cover/CoverGroup.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/paths/LevelNavigation.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <string>

namespace
{

using engine::Vector3;

constexpr float SPACING = 1.5f;        // metres between covers, and between sampled positions
constexpr float SHELTER_HEIGHT = 0.6f; // minimum height of the obstacle, in metres
constexpr float SHELTER_REACH = 0.9f;  // from the navigation mesh's edge, in metres
constexpr float GROUP_SIZE = 7.0f;

// Visits the outer edges of the navigation mesh, each with its outward direction.
template <class Visit>
void ForEachEdge(const engine::NavigationMesh& inMesh, Visit inVisit)
{
	for (const engine::NavigationMesh::Polygon& polygon : inMesh.Polygons())
	{
		const std::size_t count = polygon.Corners.size();
		Vector3 middle;
		for (const Vector3& corner : polygon.Corners)
		{
			middle += corner / static_cast<float>(count);
		}
		for (std::size_t i = 0; polygon.IsReachable && i < count; ++i)
		{
			const Vector3& a = polygon.Corners[i];
			const Vector3& b = polygon.Corners[(i + 1) % count];
			bool isOpen = false;
			for (const engine::NavigationMesh::Portal& portal : polygon.Portals)
			{
				// An edge that matches a portal, in either direction, leads on to another polygon,
				// so it is no border.
				isOpen |= (portal.Left == a && portal.Right == b) || (portal.Left == b && portal.Right == a);
			}
			if (!isOpen)
			{
				Vector3 outwards = engine::Cross(b - a, Vector3::Up()).Normalized();
				// The cross product's sign depends on the order of the corners. Comparing it with
				// the way from the polygon's middle to the edge makes it point outwards for both
				// orders.
				outwards = engine::Dot(outwards, (a + b) * 0.5f - middle) < 0.0f ? -outwards : outwards;
				inVisit(a, b, outwards);
			}
		}
	}
}

float OnGround(const Vector3& inPosition)
{
	// Searches from 0.5 m above to 1 m below, which corrects small errors of the given height.
	// Without a hit that height stays.
	const auto hit = LevelNavigation::Raycast({inPosition + Vector3::Up() * 0.5f, -Vector3::Up()}, 1.5f);
	return hit ? hit->Point.Y : inPosition.Y;
}

bool HasShelter(const Vector3& inPlace, const Vector3& inDirection)
{
	return LevelNavigation::Raycast({inPlace + Vector3::Up() * SHELTER_HEIGHT, inDirection}, SHELTER_REACH).has_value();
}

// A mesh edge that spans a floor and the stairs down from it is a straight line below both. Its points may lie in the
// space under the stairs.
bool HasHeadroom(const Vector3& inPlace)
{
	constexpr float LEAST = 1.6f; // metres
	// Starting 0.1 m up keeps the ray off the floor itself.
	return !LevelNavigation::Raycast({inPlace + Vector3::Up() * 0.1f, Vector3::Up()}, LEAST);
}

// The edge may go on past the end of a wall. Returns the first point behind the wall, or inEnd if there is none.
Vector3 StepBehindShelter(const Vector3& inEnd, const Vector3& inOther, const Vector3& inOutwards)
{
	constexpr float STEP = 0.2f; // metres
	constexpr float FARTHEST = 0.8f;
	const Vector3 way = inOther - inEnd;
	// Each end moves at most halfway, so the two ends cannot pass each other. A 1 m edge gives
	// 0.5, so 0, 0.2 and 0.4 are tried.
	const float end = std::min(way.Length() * 0.5f, FARTHEST);
	for (float along = 0.0f; along <= end; along += STEP)
	{
		const Vector3 place = inEnd + way.Normalized() * along;
		if (HasShelter({place.X, OnGround(place), place.Z}, inOutwards))
		{
			return place;
		}
	}
	return inEnd;
}

} // namespace

void CoverGenerator::Find()
{
	const std::vector<Cover*> placed = engine::FindComponents<Cover>();
	std::vector<Cover*> covers = placed;
	for (const Spot& spot : FindSpots())
	{
		// Compares with the placed covers only; FindSpots has already spaced the new spots among
		// themselves.
		const bool isTaken = std::any_of(placed.begin(), placed.end(), [&](const Cover* inCover) {
			return engine::Distance(inCover->Position(), spot.Position) < SPACING;
		});
		GroundCover* const cover = isTaken ? nullptr : Create(spot);
		if (cover == nullptr)
		{
			continue;
		}
		covers.push_back(cover);
		if (GroundCover* const half = CreateLinkedCover(*cover))
		{
			cover->SetLinkedCover(half);
			half->SetLinkedCover(cover);
			covers.push_back(half);
		}
	}
	Group(covers);
}

GroundCover* CoverGenerator::Create(const Spot& inSpot)
{
	engine::SceneObject& object = engine::SceneObject::Create("Cover", &m_Parent);
	// Has to precede AddComponent, as Cover copies its pose in HandleCreated and doesn't follow
	// the object later.
	object.SetPose(inSpot.Position, engine::Quaternion::LookRotation(inSpot.Forward));
	GroundCover& cover = object.AddComponent<GroundCover>();
	object.AddComponent<engine::PathObstacle>().SetEnabled(false); // enabled while the cover is locked
	if (cover.IsUseful())
	{
		return &cover;
	}
	object.Destroy();
	return nullptr;
}

GroundCover* CoverGenerator::CreateLinkedCover(GroundCover& inCover)
{
	constexpr Vector3 ON_THE_EDGE{0.1f, 0.5f, 0.1f};
	for (const float side : {-CoverDefs::LINK_COVER_DISTANCE, CoverDefs::LINK_COVER_DISTANCE})
	{
		const Vector3 place = inCover.Position() + inCover.Holder().Right() * side;
		// The mesh exists here, since without one FindSpots yields no cover to link.
		if (!engine::Navigation::Mesh()->FindNearest(place, ON_THE_EDGE) || !HasShelter(place, inCover.Forward()))
		{
			continue;
		}
		if (GroundCover* const half = Create({place, inCover.Forward()}))
		{
			if (half->AddsFireSectorsTo(inCover))
			{
				return half;
			}
			half->Holder().Destroy();
		}
	}
	return nullptr;
}

std::vector<CoverGenerator::Spot> CoverGenerator::FindSpots() const
{
	std::vector<Spot> spots;
	const engine::NavigationMesh* const mesh = engine::Navigation::Mesh();
	if (mesh == nullptr)
	{
		return spots;
	}
	ForEachEdge(*mesh, [&](const Vector3& inA, const Vector3& inB, const Vector3& inOutwards) {
		// Wall corners are the best covers, so both ends are tried.
		const Vector3 begin = StepBehindShelter(inA, inB, inOutwards);
		const Vector3 end = StepBehindShelter(inB, inA, inOutwards);
		const float length = engine::Distance(begin, end);
		// A 4 m edge gets floor(2.67) = 2 steps, so places at 0, 2 and 4 m. The minimum of 1 keeps
		// the division below valid on edges shorter than the spacing.
		const int steps = std::max(1, static_cast<int>(std::floor(length / SPACING)));
		for (int i = 0; i <= steps; ++i)
		{
			Vector3 place = engine::Lerp(begin, end, static_cast<float>(i) / static_cast<float>(steps));
			place.Y = OnGround(place);
			bool isFree = HasShelter(place, inOutwards) && HasHeadroom(place);
			for (std::size_t other = 0; isFree && other < spots.size(); ++other)
			{
				// The limit of 1.35 m also holds between edges, so two edges that meet at a corner
				// don't both place a cover there.
				isFree = engine::Distance(spots[other].Position, place) >= SPACING * 0.9f;
			}
			if (isFree)
			{
				spots.push_back({place, inOutwards});
			}
		}
	});
	return spots;
}

void CoverGenerator::Group(const std::vector<Cover*>& inCovers)
{
	using Cell = std::array<int, 3>;
	std::map<Cell, std::vector<Cover*>> cells;
	for (Cover* cover : inCovers)
	{
		const Vector3 cell = cover->Position() / GROUP_SIZE;
		// Rounds down, not towards zero: x = -1 gives -0.14 and cell -1. Truncation would put it
		// into cell 0 together with x = 1 and make the cells around zero twice as wide.
		cells[{static_cast<int>(std::floor(cell.X)), static_cast<int>(std::floor(cell.Y)),
		       static_cast<int>(std::floor(cell.Z))}]
		    .push_back(cover);
	}
	std::map<Cell, CoverGroup*> groups;
	for (const auto& [cell, covers] : cells)
	{
		Vector3 middle;
		for (const Cover* cover : covers)
		{
			middle += cover->Position() / static_cast<float>(covers.size());
		}
		engine::SceneObject& object = engine::SceneObject::Create("Covers" + std::to_string(groups.size()), &m_Parent);
		object.SetPosition(middle);
		CoverGroup& group = object.AddComponent<CoverGroup>();
		for (Cover* cover : covers)
		{
			cover->Holder().SetParent(&object);
			cover->SetParentCoverGroup(group);
			group.AddCover(*cover);
			std::vector<engine::Ref<Cover>> near;
			for (Cover* other : inCovers)
			{
				// The linked cover is left out because both are locked together, and the pair
				// would otherwise lower its own rating. Covers from other cells count too.
				if (other != cover && other != cover->LinkedCover() &&
				    engine::Distance(other->Position(), cover->Position()) < CoverDefs::NEAR_COVER_RANGE)
				{
					near.emplace_back(*other);
				}
			}
			cover->SetNearCovers(std::move(near));
		}
		groups[cell] = &group;
	}
	for (const auto& [cell, group] : groups)
	{
		for (const auto& [other, neighbour] : groups)
		{
			const bool isNext = std::abs(cell[0] - other[0]) <= 1 && std::abs(cell[1] - other[1]) <= 1 &&
			                    std::abs(cell[2] - other[2]) <= 1;
			// Both orders of a pair come up in these loops, so neighbours end up linked both ways.
			if (isNext && group != neighbour)
			{
				group->AddNeighbour(*neighbour);
			}
		}
	}
}
