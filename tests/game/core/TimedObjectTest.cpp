#include "game/core/scene/TimedObject.h"
#include "game/core/messages/EventDispatcher.h"

#include "engine/core/Time.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

using namespace TimeManipulation;
using engine::Time;
using ::testing::ElementsAre;

TEST(TimedObject, ComparisonsWithTheTimeEndAtTheDuration)
{
	Time::Advance(10.0);
	const TimedObjectNotCompensate timer(2.0f);
	Time::Advance(1.0);
	EXPECT_TRUE(Time::Now() < timer);
	EXPECT_TRUE(timer > Time::Now());
	EXPECT_EQ(timer.Normalized(), 0.5f);
	EXPECT_EQ(timer.ComputeNormalizedBy(4.0f), 0.25f);
	EXPECT_EQ(timer - Time::Now(), 1.0);
	Time::Advance(1.0);
	EXPECT_FALSE(Time::Now() < timer);
	EXPECT_TRUE(Time::Now() <= timer);
	Time::Advance(1.0);
	EXPECT_FALSE(Time::Now() <= timer);
	EXPECT_EQ(timer.Normalized(), 1.5f);
	EXPECT_EQ(timer.Normalized01(), 1.0f);
}

TEST(TimedObject, UnstartedAndEmptyTimersAreOverAndInfiniteOnesNever)
{
	const TimedObjectNotCompensate empty(0.0f);
	EXPECT_EQ(empty.Normalized01(), 1.0f) << "over as soon as it starts";
	Time::Advance(1.0);
	EXPECT_EQ(empty.Normalized01(), 1.0f);
	EXPECT_FALSE(Time::Now() < TimedObjectNotCompensate());
	const TimedObjectInfinite endless;
	Time::Advance(1e9);
	EXPECT_TRUE(Time::Now() < endless);
	EXPECT_EQ(endless.Normalized01(), 0.0f);
}

TEST(EventDispatcher, ContinuesAfterAListenerError)
{
	const LogLines log;
	std::vector<int> calls;
	engine::Event<int> event;
	Utilities::EventDispatcher::DispatchEvents(event, 1);
	event.Add([&](int inValue) { calls.push_back(inValue); });
	event.Add([](int) { throw std::runtime_error("no bundle"); });
	event.Add([&](int inValue) { calls.push_back(inValue + 1); });
	Utilities::EventDispatcher::DispatchEvents(event, 5);
	EXPECT_THAT(calls, ElementsAre(5, 6));
	EXPECT_THAT(log.All(), ElementsAre("------------ FATAL ERROR while calling Delegate! --------------\nno bundle\n"
	                                   "std.runtime_error"));
}
