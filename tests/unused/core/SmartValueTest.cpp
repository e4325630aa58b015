/*
 * Checks when a cached value is computed again, by lifetime and after an exception.
 */
#include "unused/core/messages/SmartObject.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace SmartData;

TEST(SmartObject, ValueIsRecomputedOnlyAfterItsLifetime)
{
	int computed = 0;
	// Both values share this counter, so each result also tells the order of the computations.
	const engine::Callback<int()> compute = [&] { return ++computed; };
	Timed::SmartObjectBase<int> fresh(compute, 0.5f);
	Timed::SmartObjectBase<int> filled(compute, 0.5f, 100);
	EXPECT_EQ(fresh.GetValue(), 1);
	engine::Time::Advance(0.5);
	EXPECT_EQ(fresh.GetValue(), 1);
	EXPECT_EQ(filled.GetValue(), 100);
	// At exactly 0.5 s the values were still valid; at 0.6 s both have expired.
	engine::Time::Advance(0.1);
	EXPECT_EQ(fresh.GetValue(), 2);
	EXPECT_EQ(filled.GetValue(), 3);

	Timed::SmartObjectBase<int> perFrame(compute, 0.0f);
	EXPECT_EQ(perFrame.GetValue(), perFrame.GetValue());
	// A negative lifetime turns caching off, while zero keeps the value as long as time stands
	// still.
	Timed::SmartObjectBase<int> never(compute, -1.0f);
	const int first = never.GetValue();
	EXPECT_EQ(never.GetValue(), first + 1);
}

TEST(SmartObject, FailedComputationIsRetried)
{
	bool fails = true;
	Timed::SmartObjectBase<int> value([&] { return fails ? throw std::runtime_error("no") : 7; }, 10.0f);
	EXPECT_THROW(value.GetValue(), std::runtime_error);
	fails = false;
	EXPECT_EQ(value.GetValue(), 7);
}
