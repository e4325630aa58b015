#pragma once

#include "engine/maths/Shapes.h"

#include <string>

// What the menus, the lobby and the match show of ranks.
namespace NewMenus::Utils
{

// In the player's language.
std::string StrGetRankName(int inRankId);
// White for a rank that does not exist.
engine::Color GetRankColor(int inRankId);

} // namespace NewMenus::Utils
