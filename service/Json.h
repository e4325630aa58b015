#pragma once

#include <nlohmann/json_fwd.hpp>

#include <string_view>

namespace service
{

// Keeps the order of the members.
using Json = nlohmann::ordered_json;

// Parses untrusted input. Returns a discarded value if it is no valid JSON, or nested deeper than MAX_JSON_DEPTH.
Json ParseUntrusted(std::string_view inText);
constexpr int MAX_JSON_DEPTH = 32;

} // namespace service
