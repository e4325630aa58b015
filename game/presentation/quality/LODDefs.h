#pragma once

#include <string_view>
#include <vector>

// The levels of quality at which the game is drawn, and how an object's name says at which of them it exists:
// "Wall###[G:LMH]".
namespace LODDefs
{

// Names are used as text, too.
enum class LOD : int
{
	Always = 0,
	Low = 1,
	Medium = 2,
	High = 3,
	Ultra = 4
};

// Only `Always` for a name without a tag.
std::vector<LOD> GetLODs(std::string_view inName);

} // namespace LODDefs
