#include "apps/scripted/GridPathfinder.h"

#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/core/scene/Physics.h"
#include "game/match/triggers/MovingDoor.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <queue>
#include <utility>

using engine::Vector3;

namespace
{

constexpr float CELL = 0.5f;
constexpr float BODY_RADIUS = 0.42f;
constexpr Vector3 KNEES{0.0f, 0.65f, 0.0f};
constexpr Vector3 SHOULDERS{0.0f, 1.4f, 0.0f};
// All layers except those of characters and their parts.
constexpr int LEVEL_LAYERS =
    engine::PhysicsWorld::ALL_LAYERS & ~(Physics::Characters | Physics::Bit(Physics::HitCollider) |
                                         Physics::Bit(Physics::HitColliderRagdoll) | Physics::Bit(Physics::Ragdoll));
constexpr std::size_t MAX_CELLS = 30000;
// Side of the searched square: half a kilometre, more than any level has.
constexpr int CELLS_PER_SIDE = 1024;

double g_ProcessorSeconds = 0.0;

class Stopwatch
{
public:
	Stopwatch() { g_ProcessorSeconds -= Now(); }
	~Stopwatch() { g_ProcessorSeconds += Now(); }

private:
	static double Now()
	{
		timespec time{};
		clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
		return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
	}
};

bool StandsInTheWay(const engine::Collider* inCollider)
{
	return inCollider->Holder().GetComponentInParents<MovingDoor>() == nullptr;
}

bool IsFreeAt(const Vector3& inPoint)
{
	const std::vector<engine::Collider*> around =
	    engine::PhysicsWorld::OverlapSphere(inPoint, BODY_RADIUS, LEVEL_LAYERS);
	return std::none_of(around.begin(), around.end(), StandsInTheWay);
}

} // namespace

GridPathfinder::Cell GridPathfinder::CellAt(const Vector3& inPoint)
{
	return {static_cast<int>(std::lround(inPoint.X / CELL)), static_cast<int>(std::lround(inPoint.Z / CELL))};
}

Vector3 GridPathfinder::PointOf(const Cell& inCell)
{
	return {static_cast<float>(inCell.X) * CELL, 0.0f, static_cast<float>(inCell.Z) * CELL};
}

GridPathfinder::Knowledge& GridPathfinder::Know(const Cell& inCell)
{
	const auto wrap = [](int inPlace) { return static_cast<std::size_t>(inPlace & (CELLS_PER_SIDE - 1)); };
	std::uint32_t& place = m_Places[wrap(inCell.X) * CELLS_PER_SIDE + wrap(inCell.Z)];
	if (place == 0)
	{
		m_Known.emplace_back();
		place = static_cast<std::uint32_t>(m_Known.size());
	}
	return m_Known[place - 1];
}

bool GridPathfinder::IsFree(const Cell& inCell)
{
	Knowledge& cell = Know(inCell);
	if (!std::exchange(cell.IsFelt, true))
	{
		cell.IsFree = IsFreeAt(PointOf(inCell) + KNEES) && IsFreeAt(PointOf(inCell) + SHOULDERS);
	}
	return cell.IsFree;
}

// A player who was pushed against a wall stands in a blocked cell.
GridPathfinder::Cell GridPathfinder::NearestFree(const Cell& inCell)
{
	constexpr int FARTHEST = 3;
	Cell nearest = inCell;
	int distance = IsFree(inCell) ? 0 : 2 * FARTHEST * FARTHEST + 1;
	for (int x = -FARTHEST; x <= FARTHEST; ++x)
	{
		for (int z = -FARTHEST; z <= FARTHEST; ++z)
		{
			const Cell cell{inCell.X + x, inCell.Z + z};
			if (x * x + z * z < distance && IsFree(cell))
			{
				distance = x * x + z * z;
				nearest = cell;
			}
		}
	}
	return nearest;
}

bool GridPathfinder::IsStraight(const Cell& inFrom, const Cell& inTo)
{
	const int steps = 2 * std::max(std::abs(inTo.X - inFrom.X), std::abs(inTo.Z - inFrom.Z));
	for (int i = 1; i < steps; ++i)
	{
		const float share = static_cast<float>(i) / static_cast<float>(steps);
		if (!IsFree(CellAt(PointOf(inFrom) + (PointOf(inTo) - PointOf(inFrom)) * share)))
		{
			return false;
		}
	}
	return true;
}

// A* search. Returns the reachable cell that is nearest to the goal.
GridPathfinder::Cell GridPathfinder::Search(const Cell& inStart, const Cell& inGoal)
{
	const auto distance = [&](const Cell& inCell) {
		return std::hypot(static_cast<float>(inCell.X - inGoal.X), static_cast<float>(inCell.Z - inGoal.Z));
	};
	using Entry = std::pair<float, Cell>;
	const auto isWorse = [](const Entry& inA, const Entry& inB) { return inA.first > inB.first; };
	std::priority_queue<Entry, std::vector<Entry>, decltype(isWorse)> open(isWorse);
	Know(inStart).From = inStart;
	Know(inStart).IsReached = true;
	std::size_t reached = 1;
	open.emplace(distance(inStart), inStart);
	Cell nearest = inStart;
	while (!open.empty() && reached < MAX_CELLS)
	{
		const Cell cell = open.top().second;
		open.pop();
		Knowledge& step = Know(cell);
		if (std::exchange(step.IsDone, true))
		{
			continue;
		}
		nearest = distance(cell) < distance(nearest) ? cell : nearest;
		if (cell == inGoal)
		{
			break;
		}
		const float cost = step.Cost;
		for (int i = 0; i < 9; ++i)
		{
			const Cell next{cell.X + i % 3 - 1, cell.Z + i / 3 - 1};
			const bool isOblique = next.X != cell.X && next.Z != cell.Z;
			// No diagonal steps past the corner of an obstacle.
			if (!IsFree(next) || (isOblique && (!IsFree({next.X, cell.Z}) || !IsFree({cell.X, next.Z}))))
			{
				continue;
			}
			const float nextCost = cost + (isOblique ? 1.4142f : 1.0f);
			Knowledge& known = Know(next);
			if (!known.IsReached || nextCost < known.Cost)
			{
				reached += std::exchange(known.IsReached, true) ? 0 : 1;
				known.From = cell;
				known.Cost = nextCost;
				open.emplace(nextCost + distance(next), next);
			}
		}
	}
	return nearest;
}

double GridPathfinder::ProcessorSeconds()
{
	return g_ProcessorSeconds;
}

std::vector<Vector3> GridPathfinder::Find(const Vector3& inFrom, const Vector3& inGoal)
{
	const Stopwatch stopwatch;
	m_Places.assign(static_cast<std::size_t>(CELLS_PER_SIDE) * CELLS_PER_SIDE, 0);
	m_Known.clear();
	const Cell start = NearestFree(CellAt(inFrom));
	std::vector<Cell> cells{Search(start, CellAt(inGoal))};
	while (!(cells.back() == start))
	{
		cells.push_back(Know(cells.back()).From);
	}
	std::reverse(cells.begin(), cells.end());
	// Keeps only the corners of the path.
	std::vector<Vector3> way{PointOf(start)};
	for (std::size_t at = 0; at + 1 < cells.size();)
	{
		std::size_t next = cells.size() - 1;
		while (next > at + 1 && !IsStraight(cells[at], cells[next]))
		{
			--next;
		}
		way.push_back(PointOf(cells[next]));
		at = next;
	}
	return way;
}
