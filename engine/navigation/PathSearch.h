#pragma once

#include <array>
#include <cstdint>

namespace engine
{

class FunnelModifier;
class NavigationMesh;
class NavigationPath;

// What a search may use, and who shapes its result.
struct PathRules
{
	std::uint32_t TraversableTags = ~0u;
	std::array<int, 32> TagPenalties{}; // thousandths of a metre for crossing a link of that tag
	FunnelModifier* Funnel = nullptr;
};

// Finds the way at once. Game code asks a PathSeeker, which answers later and shares the work among frames. Gives back
// how many polygons it looked at.
int FindPath(const NavigationMesh& inMesh, const PathRules& inRules, NavigationPath& ioPath);

} // namespace engine
