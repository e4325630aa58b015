#include "engine/net/InterpolationClock.h"

#include <gtest/gtest.h>

#include <functional>
#include <queue>
#include <random>
#include <utility>
#include <vector>

using namespace engine;

// In continuous time, because a LossyRelay rounds each way up to a whole server frame. All times are in server frames.
TEST(InterpolationClockTest, ViewIsSmoothAndAsRecentAsTheConnectionAllows)
{
	constexpr double FRAMES = 30.0 * 600.0;
	constexpr double PICTURE = 30.0 / 60.0;
	// Two packet intervals, and the wait for the next picture. Without the connection's delay and half of its jitter.
	constexpr double MAX_AGE = 2.6;
	const struct
	{
		const char* Name;
		double Delay; // one way
		double Jitter;
		double Loss;
		int MaxStops; // pictures in ten minutes in which characters hardly move
	} lines[] = {
	    {"LAN", 0.0, 0.0, 0.0, 0},
	    {"30 ms ping", 0.45, 0.15, 0.002, 2},
	    {"80 ms ping", 1.2, 0.9, 0.02, 15},
	    {"160 ms ping", 2.4, 1.8, 0.05, 120},
	};
	for (const auto& line : lines)
	{
		std::mt19937 random(1);
		std::uniform_real_distribution<double> chance(0.0, 1.0);
		using Packet = std::pair<double, int>; // arrival, server frame
		std::priority_queue<Packet, std::vector<Packet>, std::greater<>> onTheirWay;
		InterpolationClock clock;
		int sent = 0;
		int newest = 0;
		double last = 0.0;
		double age = 0.0;
		int stops = 0;
		for (double now = chance(random); now < FRAMES; now += PICTURE)
		{
			for (; sent < now; ++sent)
			{
				if (chance(random) >= line.Loss)
				{
					onTheirWay.emplace(sent + line.Delay + line.Jitter * chance(random), sent);
				}
			}
			clock.Advance(PICTURE);
			for (; !onTheirWay.empty() && onTheirWay.top().first <= now; onTheirWay.pop())
			{
				// The transport drops packets that arrive out of order.
				if (const int frame = onTheirWay.top().second; frame > newest)
				{
					newest = frame;
					clock.HandleArrival(frame);
				}
			}
			const double drawn = clock.Draw();
			age += (now - drawn) * PICTURE / FRAMES;
			stops += now > 30.0 && drawn - last < PICTURE / 2.0 ? 1 : 0;
			last = drawn;
		}
		EXPECT_LE(age - line.Delay - line.Jitter / 2.0, MAX_AGE) << line.Name;
		EXPECT_LE(stops, line.MaxStops) << line.Name;
	}
}
