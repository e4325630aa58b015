#pragma once

#include <optional>
#include <string>

// Short notices, and pages outside the game.
namespace NewMenus::Utils
{

// For five seconds at the upper edge.
void ShowNotification(const std::string& inTextId, const std::optional<std::string>& inValue0 = {});
// In the browser; without one the player is told where to find it.
void OpenPage(const std::string& inAddress);
// The game's page, where there is one.
void OpenStoreLink();

} // namespace NewMenus::Utils
