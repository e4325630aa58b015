#pragma once

#include <cstdint>
#include <deque>
#include <vector>

// Counts how often the picture flashes. More than three flashes a second can cause seizures in people with
// photosensitive epilepsy.
//
// As in the guidelines for television, a flash is a pair of opposing changes: a quarter of the picture becomes brighter
// by a tenth of the full luminance, then darker, or the other way round. The same applies to saturated red. A moving
// camera hardly counts, because it brightens about as much of the picture as it darkens.
class FlashCounter
{
public:
	static constexpr int MAX_PER_SECOND = 3;

	// Adds the next frame: rows of RGBA pixels. Returns whether the picture has changed in the opposite direction.
	bool Add(const std::vector<std::uint8_t>& inPixels, int inWidth, double inSeconds);
	// Number of flashes in the last second.
	int Count() const;

private:
	struct Frame
	{
		double Seconds;
		std::vector<float> Cells; // from 0 to 1
	};
	// Luminance or red.
	struct Channel
	{
		std::deque<Frame> Recent;
		std::deque<double> Turns; // times of opposing changes in the last second
		bool IsBright = false;    // after the last one

		bool Add(Frame inFrame);
	};

	Channel m_Luminance;
	Channel m_Red;
};
