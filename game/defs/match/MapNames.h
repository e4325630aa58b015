#pragma once

#include <array>
#include <string_view>

namespace GameDefs
{

// The heist maps. Other places name a map by its index here.
inline constexpr std::array<std::string_view, 3> MAP_NAMES = {"HarborBank", "MeridianBank", "StripMall"};

} // namespace GameDefs
