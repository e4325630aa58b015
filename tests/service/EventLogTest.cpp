#include "service/EventLog.h"
#include "engine/core/Storage.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include <filesystem>
#include <set>

using service::DAY;

TEST(EventLogTest, AClockThatIsAheadForAWhileTakesNothingOfTheLastMonth)
{
	const std::string folder = engine::Storage::Folder() + "/events";
	std::filesystem::create_directories(folder);
	const auto filesAfterEventOn = [&](int inDay) {
		service::EventLog(folder).Write(1, "noise", {}, inDay * DAY);
		std::set<std::string> files;
		for (const auto& entry : std::filesystem::directory_iterator(folder))
		{
			files.insert(entry.path().filename());
		}
		return files;
	};
	constexpr int TODAY = 20'000;
	for (int day = TODAY - 60; day < TODAY; ++day)
	{
		filesAfterEventOn(day);
	}
	std::set<std::string> files = filesAfterEventOn(TODAY);
	EXPECT_EQ(files.size(), 32u);
	files.erase(files.begin()); // its time is up with the next one
	files.insert("events-" + service::DateText((TODAY + 365) * DAY).substr(0, 10) + ".jsonl");
	EXPECT_EQ(filesAfterEventOn(TODAY + 365), files);
	EXPECT_EQ(filesAfterEventOn(TODAY + 365), files) << "the backend has started anew";
	EXPECT_EQ(filesAfterEventOn(TODAY), files);
	// They go when it was no mistake.
	filesAfterEventOn(TODAY + 365);
	EXPECT_EQ(filesAfterEventOn(TODAY + 366).size(), 2u);
	for (int month = 1; month < 5; ++month) // friends who meet now and then
	{
		EXPECT_LE(filesAfterEventOn(TODAY + 366 + month * 35).size(), 3u);
	}
}
