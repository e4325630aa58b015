#pragma once

#include <array>
#include <cstdint>

namespace engine
{

class FunnelModifier;
class NavigationMesh;
class NavigationPath;

// Options of a path search.
struct PathRules
{
	std::uint32_t TraversableTags = ~0u;
	std::array<int, 32> TagPenalties{}; // extra cost per link tag, thousandths of a metre
	FunnelModifier* Funnel = nullptr;
};

// Pathfinding: an A* search that returns immediately. Game code uses a PathSeeker instead, which spreads the searches
// over several frames. Returns the number of polygons visited.
int FindPath(const NavigationMesh& inMesh, const PathRules& inRules, NavigationPath& ioPath);

} // namespace engine
