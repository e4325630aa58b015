#pragma once

#include <string>
#include <string_view>

// Access to files of the player, see engine::Storage, for callers that treat a missing file as an error: both functions
// throw.
namespace DataParsing
{

std::string ReadTextFile(const std::string& inFileName);
void WriteFile(const std::string& inFileName, std::string_view inContent);

} // namespace DataParsing
