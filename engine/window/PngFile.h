#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine
{

// Reads and writes PNG files as RGBA, bottom row first. Returns false and logs an error if that fails.
class PngFile
{
public:
	static bool Read(const std::string& inFile, int& outWidth, int& outHeight, std::vector<std::uint8_t>& outPixels);
	static bool Write(const std::string& inFile, int inWidth, int inHeight, const std::vector<std::uint8_t>& inPixels);
};

} // namespace engine
