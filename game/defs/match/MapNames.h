#pragma once

#include <array>
#include <string_view>

namespace GameDefs
{

// The heist maps. Elsewhere, a map is identified by its index in this list.
inline constexpr std::array<std::string_view, 3> MAP_NAMES = {"HarborBank", "MeridianBank", "StripMall"};

} // namespace GameDefs
