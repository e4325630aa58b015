#include "game/core/messages/SmartValue.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <stdexcept>

using namespace SmartData;
using ::testing::ElementsAre;

TEST(SmartValue, EventsAreRaisedForActualChangesOnly)
{
	struct Case
	{
		float Old, New;
		bool IsChange;
	};
	for (const Case& each : {Case{1.0f, 1.0f, false},
	                         {1.0f, 2.0f, true},
	                         {0.0f, -0.0f, false},
	                         {NAN, NAN, false},
	                         {1.0f, NAN, true},
	                         {NAN, 1.0f, true}})
	{
		Observed::SmartValueStruct<float> value(each.Old);
		int calls = 0;
		value.OnValueChanged.Add([&](float) { ++calls; });
		value.SetValue(each.New);
		EXPECT_EQ(calls, each.IsChange ? 1 : 0) << each.Old << " to " << each.New;
	}
	const auto text = std::make_shared<std::string>("same");
	Observed::SmartValueClass<std::shared_ptr<std::string>> object(text);
	int calls = 0;
	object.OnValueChanged.Add([&](const std::shared_ptr<std::string>&) { ++calls; });
	object.SetValue(text);
	EXPECT_EQ(calls, 0);
	object.SetValue(std::make_shared<std::string>("same"));
	EXPECT_EQ(calls, 1) << "another object with an equal value";
}

TEST(SmartValue, NestedChangeIsReportedBeforeTheOuterOne)
{
	Observed::SmartValue<int> value;
	std::vector<int> heard;
	value.OnValueChanged.Add([&](int inValue) {
		EXPECT_EQ(value.Value(), inValue);
		value.SetValue(2);
	});
	value.OnValueChanged.Add([&](int inValue) { heard.push_back(inValue); });
	value.SetValue(1);
	EXPECT_THAT(heard, ElementsAre(2, 1));
	EXPECT_EQ(value.Value(), 2);
}

TEST(SmartValue, ListenerErrorReachesTheSetterAndTheValueStays)
{
	Observed::SmartValue<int> value;
	value.OnValueChanged.Add([](int) { throw std::runtime_error("refused"); });
	value.OnValueChanged.Add([](int) { ADD_FAILURE() << "called after the error"; });
	EXPECT_THROW(value.SetValue(1), std::runtime_error);
	EXPECT_EQ(value.Value(), 1);
}

TEST(SmartValue, ObserverIsCalledOncePerEnable)
{
	Observed::SmartValue<bool> value;
	int calls = 0;
	{
		Observed::SmartObserver<bool> observer(value, [&](bool) { ++calls; });
		value.SetValue(true);
		observer.Enable();
		EXPECT_EQ(calls, 0);
		observer.Enable();
		value.SetValue(false);
		EXPECT_EQ(calls, 2);
		observer.Disable();
		value.SetValue(true);
		EXPECT_EQ(calls, 3);
	}
	value.SetValue(false);
	EXPECT_EQ(calls, 3) << "the observer was destroyed";
}
