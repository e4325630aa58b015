#pragma once

#include <cstdint>
#include <vector>

namespace engine
{

// Work on pictures of four bytes a pixel.
namespace Pixels
{
// Half as wide and high, each pixel the middle of four.
void Downsample(std::vector<std::uint8_t>& ioPixels, int& ioWidth, int& ioHeight);
} // namespace Pixels

} // namespace engine
