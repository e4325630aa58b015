#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <deque>
#include <vector>

// Finds its way over a level's flat ground by feeling for what stands in it. For scripted players, who must come to the
// safes of whatever map they are on; doors open for them.
class GridPathfinder
{
public:
	// The corners of a way, the end last. It ends as near to the goal as it gets.
	std::vector<engine::Vector3> Find(const engine::Vector3& inFrom, const engine::Vector3& inGoal);
	// What all searches have taken so far. Nobody else's frames have them.
	static double ProcessorSeconds();

private:
	struct Cell
	{
		int X = 0;
		int Z = 0;
		bool operator==(const Cell&) const = default;
	};
	// What this search knows of a cell.
	struct Knowledge
	{
		Cell From;
		float Cost = 0.0f;
		bool IsReached = false;
		bool IsDone = false;
		bool IsFelt = false;
		bool IsFree = false; // once it is felt
	};

	static Cell CellAt(const engine::Vector3& inPoint);
	static engine::Vector3 PointOf(const Cell& inCell);
	Knowledge& Know(const Cell& inCell);
	bool IsFree(const Cell& inCell);
	Cell NearestFree(const Cell& inCell);
	bool IsStraight(const Cell& inFrom, const Cell& inTo);
	Cell Search(const Cell& inStart, const Cell& inGoal);

	std::vector<std::uint32_t> m_Places; // of the level's cells in the next, from 1 on
	std::deque<Knowledge> m_Known;
};
