#pragma once

#include <string_view>
#include <vector>

// Quality levels (LOD), and how an object's name lists those at which it exists: "Wall###[G:LMH]".
namespace LODDefs
{

// The names are also used as text.
enum class LOD : int
{
	Always = 0,
	Low = 1,
	Medium = 2,
	High = 3,
	Ultra = 4
};

// Returns only `Always` if the name has no tag.
std::vector<LOD> GetLODs(std::string_view inName);

} // namespace LODDefs
