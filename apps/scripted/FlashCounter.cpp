#include "apps/scripted/FlashCounter.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{

// Frames are compared as a grid of average values, so that small movements don't matter.
constexpr std::size_t COLUMNS = 64;
constexpr std::size_t ROWS = 36;

// Converts an sRGB value to linear light.
float ToLinear(std::uint8_t inValue)
{
	static const std::array<float, 256> TABLE = [] {
		std::array<float, 256> table{};
		for (std::size_t i = 0; i < table.size(); ++i)
		{
			const float value = static_cast<float>(i) / 255.0f;
			table[i] = value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
		}
		return table;
	}();
	return TABLE[inValue];
}

} // namespace

bool FlashCounter::Add(const std::vector<std::uint8_t>& inPixels, int inWidth, double inSeconds)
{
	const auto width = static_cast<std::size_t>(inWidth);
	const std::size_t height = inPixels.size() / 4 / width;
	std::vector<std::array<float, 3>> sums(COLUMNS * ROWS);
	for (std::size_t i = 0; i < width * height; ++i)
	{
		std::array<float, 3>& sum = sums[i / width * ROWS / height * COLUMNS + i % width * COLUMNS / width];
		for (std::size_t channel = 0; channel < sum.size(); ++channel)
		{
			sum[channel] += ToLinear(inPixels[4 * i + channel]);
		}
	}
	const float pixelsPerCell = static_cast<float>(width * height) / static_cast<float>(sums.size());
	Frame luminance{inSeconds, {}};
	Frame red{inSeconds, {}};
	for (const auto& [r, g, b] : sums)
	{
		constexpr float MIN_SATURATION = 0.8f; // red's part of the colour
		constexpr float RED_SCALE = 1.6f;      // already a change by 1/16 counts
		luminance.Cells.push_back((0.2126f * r + 0.7152f * g + 0.0722f * b) / pixelsPerCell);
		red.Cells.push_back(r > MIN_SATURATION * (r + g + b) ? RED_SCALE * (r - g - b) / pixelsPerCell : 0.0f);
	}
	const bool hasTurned = m_Luminance.Add(std::move(luminance));
	return m_Red.Add(std::move(red)) || hasTurned;
}

bool FlashCounter::Channel::Add(Frame inFrame)
{
	constexpr float MIN_CHANGE = 0.1f;
	constexpr float MAX_DARK = 0.8f; // changes between brighter values are harmless
	constexpr float MIN_AREA = 0.25f;
	constexpr double MAX_SECONDS = 1.0 / MAX_PER_SECOND; // slower changes can't come too often
	Recent.push_back(std::move(inFrame));
	const Frame& now = Recent.back();
	while (now.Seconds - Recent.front().Seconds > MAX_SECONDS)
	{
		Recent.pop_front();
	}
	int changed = 0; // cells that became brighter, minus those that became darker
	for (std::size_t i = 0; i < now.Cells.size(); ++i)
	{
		float darkest = now.Cells[i];
		float brightest = now.Cells[i];
		for (const Frame& frame : Recent)
		{
			darkest = std::min(darkest, frame.Cells[i]);
			brightest = std::max(brightest, frame.Cells[i]);
		}
		const float rise = now.Cells[i] - darkest;
		const float fall = brightest - now.Cells[i];
		if (std::max(rise, fall) >= MIN_CHANGE && darkest < MAX_DARK)
		{
			changed += rise > fall ? 1 : -1;
		}
	}
	while (!Turns.empty() && now.Seconds - Turns.front() >= 1.0)
	{
		Turns.pop_front();
	}
	const bool isLarge = std::abs(static_cast<float>(changed)) >= MIN_AREA * static_cast<float>(now.Cells.size());
	const bool hasTurned = isLarge && (Turns.empty() || IsBright != (changed > 0));
	if (hasTurned)
	{
		IsBright = changed > 0;
		Turns.push_back(now.Seconds);
	}
	return hasTurned;
}

int FlashCounter::Count() const
{
	return static_cast<int>(std::max(m_Luminance.Turns.size(), m_Red.Turns.size()) / 2);
}
