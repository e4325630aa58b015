#pragma once

#include "engine/core/Task.h"
#include "game/core/data/Json.h"

#include <functional>
#include <optional>
#include <string>

// Fetches the title data for whoever wants a single key. The reader gets its value, or none for a text that is no JSON;
// it is not called when the key is missing. False comes out of it unless it got through.
engine::Task ReadTitleDataKey(std::string inKey, std::function<void(const Json&)> inRead,
                              std::function<void(bool inIsLoaded)> inOnDone);
