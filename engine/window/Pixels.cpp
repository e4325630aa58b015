#include "engine/window/Pixels.h"

#include <algorithm>

namespace engine
{

void Pixels::Downsample(std::vector<std::uint8_t>& ioPixels, int& ioWidth, int& ioHeight)
{
	const int width = std::max(ioWidth / 2, 1);
	const int height = std::max(ioHeight / 2, 1);
	const int right = ioWidth > 1 ? 4 : 0;
	const int up = ioHeight > 1 ? ioWidth * 4 : 0;
	std::vector<std::uint8_t> half(static_cast<std::size_t>(width) * height * 4);
	std::uint8_t* to = half.data();
	for (int y = 0; y < height; ++y)
	{
		const std::uint8_t* from = ioPixels.data() + static_cast<std::size_t>(y) * 2 * ioWidth * 4;
		for (int x = 0; x < width; ++x, from += 8)
		{
			for (int i = 0; i < 4; ++i)
			{
				*to++ = static_cast<std::uint8_t>(
				    (from[i] + from[i + right] + from[i + up] + from[i + right + up] + 2) / 4);
			}
		}
	}
	ioPixels = std::move(half);
	ioWidth = width;
	ioHeight = height;
}

} // namespace engine
