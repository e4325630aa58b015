#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine
{

// Pictures in files: four bytes a pixel, the lowest row first. False, and a logged error, when something is wrong.
class PngFile
{
public:
	static bool Read(const std::string& inFile, int& outWidth, int& outHeight, std::vector<std::uint8_t>& outPixels);
	static bool Write(const std::string& inFile, int inWidth, int inHeight, const std::vector<std::uint8_t>& inPixels);
};

} // namespace engine
