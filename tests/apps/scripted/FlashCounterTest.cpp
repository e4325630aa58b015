#include "apps/scripted/FlashCounter.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <vector>

namespace
{

constexpr int WIDTH = 64;
constexpr int HEIGHT = 36;

struct Color
{
	std::uint8_t R, G, B;
};
constexpr Color GREY{100, 100, 100};

// Returns the colour of a column at a frame.
using Film = Color (*)(int inFrame, int inColumn);

struct Case
{
	const char* Name;
	Film Show;
	bool IsDangerous;
};

const Case CASES[] = {
    {"half of the picture at 5 Hz",
     [](int f, int x) {
	     return x < 32 && f / 3 % 2 == 0 ? Color{170, 170, 170} : GREY;
     },
     true},
    {"a fifth of the picture",
     [](int f, int x) {
	     return x < 13 && f / 3 % 2 == 0 ? Color{170, 170, 170} : GREY;
     },
     false},
    {"slight changes",
     [](int f, int) {
	     return f / 3 % 2 == 0 ? Color{120, 120, 120} : GREY;
     },
     false},
    {"twice a second",
     [](int f, int) {
	     return f % 15 < 3 ? Color{170, 170, 170} : GREY;
     },
     false},
    {"red of nearly the same luminance",
     [](int f, int) {
	     return f / 3 % 2 == 0 ? Color{190, 0, 0} : Color{90, 90, 90};
     },
     true},
    {"camera that turns past pillars",
     [](int f, int x) {
	     return (x + 3 * f) / 8 % 2 == 0 ? Color{200, 200, 200} : GREY;
     },
     false},
};

} // namespace

TEST(FlashCounterTest, FindsDangerousFlashes)
{
	for (const Case& film : CASES)
	{
		FlashCounter counter;
		for (int frame = 0; frame < 45; ++frame)
		{
			std::vector<std::uint8_t> pixels;
			for (int i = 0; i < WIDTH * HEIGHT; ++i)
			{
				const Color color = film.Show(frame, i % WIDTH);
				pixels.insert(pixels.end(), {color.R, color.G, color.B, 255});
			}
			counter.Add(pixels, WIDTH, frame / 30.0);
		}
		EXPECT_EQ(counter.Count() > FlashCounter::MAX_PER_SECOND, film.IsDangerous) << film.Name;
	}
}
