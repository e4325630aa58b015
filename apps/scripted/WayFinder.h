#pragma once

#include "engine/maths/Vector.h"

#include <unordered_map>
#include <vector>

// Finds its way over a level's flat ground by feeling for what stands in it. For scripted players, who must come to the
// safes of whatever map they are on; doors open for them.
class WayFinder
{
public:
	// The corners of a way, the end last. It ends as near to the goal as it gets.
	std::vector<engine::Vector3> Find(const engine::Vector3& inFrom, const engine::Vector3& inGoal);

private:
	struct Cell
	{
		int X = 0;
		int Z = 0;
		bool operator==(const Cell&) const = default;
	};
	struct Hash
	{
		std::size_t operator()(const Cell& inCell) const
		{
			return static_cast<std::size_t>(inCell.X) * 73856093u ^ static_cast<std::size_t>(inCell.Z) * 19349663u;
		}
	};
	struct Step
	{
		Cell From;
		float Cost = 0.0f;
		bool IsDone = false;
	};
	using Steps = std::unordered_map<Cell, Step, Hash>;

	static Cell CellAt(const engine::Vector3& inPoint);
	static engine::Vector3 PointOf(const Cell& inCell);
	bool IsFree(const Cell& inCell);
	Cell NearestFree(const Cell& inCell);
	bool IsStraight(const Cell& inFrom, const Cell& inTo);
	Cell Search(const Cell& inStart, const Cell& inGoal, Steps& outSteps);

	std::unordered_map<Cell, bool, Hash> m_IsFree; // as far as it has felt in this search
};
