#pragma once

#include <cstdint>
#include <vector>

namespace engine
{

// Functions for RGBA images with four bytes per pixel.
namespace Pixels
{
// Next mip level: halves width and height; each pixel is the average of four.
void Downsample(std::vector<std::uint8_t>& ioPixels, int& ioWidth, int& ioHeight);
} // namespace Pixels

} // namespace engine
