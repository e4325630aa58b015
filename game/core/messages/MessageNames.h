#pragma once

#include "game/core/messages/Messages.h"

#include <optional>
#include <string_view>

// The message of that name, as screens write it in their data: in capitals or not.
std::optional<Messages> FindMessage(std::string_view inName);
