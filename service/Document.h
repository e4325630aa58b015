#pragma once

#include <nlohmann/json_fwd.hpp>

#include <string_view>

namespace service
{

// JSON document: what the backend stores and its rules work on. Members stay in the order in which they were written.
// Records that travel between client and backend contain the smaller `Json` of game/core/data;
// service/calls/Operations.h converts both. Include <nlohmann/json.hpp> to create or read one.
using Document = nlohmann::ordered_json;

// Parses untrusted input. Returns a discarded value if it is no valid JSON, or nested deeper than MAX_JSON_DEPTH.
Document ParseUntrusted(std::string_view inText);
constexpr int MAX_JSON_DEPTH = 32;

} // namespace service
