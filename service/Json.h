#pragma once

#include <nlohmann/json_fwd.hpp>

#include <string_view>

namespace service
{

// Members stay in the order in which they were written.
using Json = nlohmann::ordered_json;

// What came from outside: none when it is no JSON, or lies in more boxes than anybody needs.
Json ParseUntrusted(std::string_view inText);
constexpr int MAX_JSON_DEPTH = 32;

} // namespace service
