#pragma once

#include <string>
#include <string_view>

// The player's own files, see engine::Storage, for callers who treat a missing file as an error: both throw.
namespace DataParsing
{

std::string ReadTextFile(const std::string& inFileName);
void WriteFile(const std::string& inFileName, std::string_view inContent);

} // namespace DataParsing
