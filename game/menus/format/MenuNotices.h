#pragma once

#include <optional>
#include <string>

// Toast notifications and external links.
namespace NewMenus::Utils
{

// Shows a toast for five seconds.
void ShowNotification(const std::string& inTextId, const std::optional<std::string>& inValue0 = {});
// Opens the page in the browser. Without a browser, a notice shows where to find the page.
void OpenPage(const std::string& inAddress);
// Only writes to the log: the game has no store page.
void OpenStoreLink();

} // namespace NewMenus::Utils
