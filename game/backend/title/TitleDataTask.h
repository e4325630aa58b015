#pragma once

#include "engine/core/Task.h"
#include "game/core/data/Json.h"

#include <functional>
#include <optional>
#include <string>

// Loads the title data for a single key. inRead gets the value, or null if the text is not JSON; it is not called if
// the key is missing. inOnDone is called with false, and again with true once inRead has succeeded.
engine::Task ReadTitleDataKey(std::string inKey, std::function<void(const Json&)> inRead,
                              std::function<void(bool inIsLoaded)> inOnDone);
