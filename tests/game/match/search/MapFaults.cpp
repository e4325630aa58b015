/*
 * Gathers sightings under the words of their kind and turns them into a report. Add only stores
 * them. Text sorts the sightings of each fault into cubic cells, joins cells that touch, drops
 * groups that are too small and describes each of the others by its extent and one example.
 */
#include "tests/game/match/search/MapFaults.h"

#include "tests/game/match/search/ReachedPlaces.h"
#include "tests/game/match/search/SimulatedPlayer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include <tuple>

using engine::Vector3;

namespace
{

using Sights = std::vector<MapFaults::Sight>;
using Block = std::tuple<int, int, int>;

// Rounds down rather than towards zero, so that cells are equally large on both sides of the
// origin: 3.2 m is in cell 2, and -0.3 m in cell -1.
Block BlockOf(const Vector3& inPlace)
{
	constexpr float SIZE = 1.5f; // metres
	const auto cell = [](float inMetres) { return static_cast<int>(std::floor(inMetres / SIZE)); };
	return {cell(inPlace.X), cell(inPlace.Y), cell(inPlace.Z)};
}

// Moves the cell and all cells connected to it to outSights (flood fill).
void TakeGroup(const Block& inBlock, std::map<Block, Sights>& ioBlocks, Sights& outSights)
{
	std::vector<Block> open{inBlock};
	while (!open.empty())
	{
		const auto [x, y, z] = open.back();
		open.pop_back();
		const auto found = ioBlocks.find({x, y, z});
		if (found == ioBlocks.end())
		{
			// Either nothing was seen in this cell or it is already taken. Erasing taken cells is
			// what ends the fill.
			continue;
		}
		outSights.insert(outSights.end(), found->second.begin(), found->second.end());
		ioBlocks.erase(found);
		for (int neighbour = 0; neighbour < 27; ++neighbour)
		{
			// The digits of the number in base 3 are the offsets plus one: 5 gives (1, 0, -1), and
			// 13 is the cell itself, which is gone by now.
			open.emplace_back(x + neighbour % 3 - 1, y + neighbour / 3 % 3 - 1, z + neighbour / 9 - 1);
		}
	}
}

std::vector<Sights> GroupSights(const Sights& inSights)
{
	std::map<Block, Sights> blocks;
	for (const MapFaults::Sight& sight : inSights)
	{
		blocks[BlockOf(sight.Place)].push_back(sight);
	}
	std::vector<Sights> groups;
	while (!blocks.empty())
	{
		// The key passed here belongs to a cell that TakeGroup erases, so it must copy the key
		// first, as its open list does.
		TakeGroup(blocks.begin()->first, blocks, groups.emplace_back());
	}
	std::sort(groups.begin(), groups.end(),
	          [](const Sights& inA, const Sights& inB) { return inA.size() > inB.size(); });
	return groups;
}

std::string CommandToSee(const std::string& inMap, const MapFaults::Sight& inSight)
{
	constexpr float DEGREES = 180.0f / std::numbers::pi_v<float>;
	const Vector3 way = inSight.LookAt - SimulatedPlayer::EyeAt(inSight.Place);
	// Zero degrees is along +z, and 90 along +x.
	const float turn = std::atan2(way.X, way.Z) * DEGREES;
	const float lift = std::atan2(way.Y, std::hypot(way.X, way.Z)) * DEGREES;
	return fmt::format("build/release/heist-dev --scene {} --stand \"{:.2f} {:.2f} {:.2f} {:.0f} {:.0f}\"", inMap,
	                   inSight.Place.X, inSight.Place.Y, inSight.Place.Z, turn, lift);
}

} // namespace

void MapFaults::Add(const Kind& inKind, const Sight& inSight)
{
	// The Fewest of the first sighting stays in force for all later ones with the same words.
	m_Faults.try_emplace(inKind.Words, Fault{inKind.Fewest, {}}).first->second.Sights.push_back(inSight);
}

std::string MapFaults::Text(const std::string& inMap, const ReachedPlaces& inPlaces) const
{
	std::string text;
	for (const auto& [words, fault] : m_Faults)
	{
		for (const Sights& group : GroupSights(fault.Sights))
		{
			// Compares the number of sightings, not of cells.
			if (group.size() < fault.Fewest)
			{
				continue;
			}
			Vector3 low = group.front().Place;
			Vector3 high = low;
			for (const auto& [place, lookAt, from] : group)
			{
				low = {std::min(low.X, place.X), std::min(low.Y, place.Y), std::min(low.Z, place.Z)};
				high = {std::max(high.X, place.X), std::max(high.Y, place.Y), std::max(high.Z, place.Z)};
			}
			const Sight& one = group[group.size() / 2];
			text += fmt::format(
			    "{}\n  x {:.1f} to {:.1f}, y {:.1f} to {:.1f}, z {:.1f} to {:.1f}, {} times\n  once {}\n  {}\n", words,
			    low.X, high.X, low.Y, high.Y, low.Z, high.Z, group.size(), inPlaces.DescribeWay(one.From),
			    CommandToSee(inMap, one));
		}
	}
	return text;
}
