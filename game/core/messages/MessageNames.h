#pragma once

#include "game/core/messages/Messages.h"

#include <optional>
#include <string_view>

// Returns the message of that name, ignoring case, or nullopt. Screens name messages in their data.
std::optional<Messages> FindMessage(std::string_view inName);
