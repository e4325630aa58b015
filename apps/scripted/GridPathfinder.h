#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <deque>
#include <vector>

// Grid pathfinding (A*) for scripted players, on the flat ground of any map. Cells are checked for colliders on demand.
// Doors don't block, because they open for players.
class GridPathfinder
{
public:
	// Returns the corners of the path, the end last. If the goal can't be reached, the path ends as near to it as
	// possible.
	std::vector<engine::Vector3> Find(const engine::Vector3& inFrom, const engine::Vector3& inGoal);
	// CPU time of all searches so far. Benchmarks subtract it, because only scripted players search.
	static double ProcessorSeconds();

private:
	struct Cell
	{
		int X = 0;
		int Z = 0;
		bool operator==(const Cell&) const = default;
	};
	// State of a cell in the current search.
	struct Knowledge
	{
		Cell From;
		float Cost = 0.0f;
		bool IsReached = false;
		bool IsDone = false;
		bool IsFelt = false;
		bool IsFree = false; // valid if IsFelt is set
	};

	static Cell CellAt(const engine::Vector3& inPoint);
	static engine::Vector3 PointOf(const Cell& inCell);
	Knowledge& Know(const Cell& inCell);
	bool IsFree(const Cell& inCell);
	Cell NearestFree(const Cell& inCell);
	bool IsStraight(const Cell& inFrom, const Cell& inTo);
	Cell Search(const Cell& inStart, const Cell& inGoal);

	std::vector<std::uint32_t> m_Places; // by cell: index in m_Known plus one, or 0
	std::deque<Knowledge> m_Known;
};
