/*
 * Writes events at chosen days into a folder of daily files and checks what stays on disk. Each
 * event goes through a newly constructed log, so nothing held in memory carries over between
 * writes; the files are the only shared state.
 */
#include "service/EventLog.h"
#include "engine/core/Storage.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include <filesystem>
#include <fstream>
#include <set>

using service::DAY;

namespace
{

constexpr int TODAY = 20'000;

class EventLogTest : public testing::Test
{
protected:
	EventLogTest() { std::filesystem::create_directories(m_Folder); }

	std::string FileOf(int inDay) const
	{
		return m_Folder + "/events-" + service::DateText(inDay * DAY).substr(0, 10) + ".jsonl";
	}
	// Writes an event as a backend that has just started.
	void Write(int inDay) const { service::EventLog(m_Folder).Write(1, "noise", {}, inDay * DAY); }

	const std::string m_Folder = engine::Storage::Folder() + "/events";
};

} // namespace

TEST_F(EventLogTest, ClockThatIsAheadDeletesNoRecentEvents)
{
	for (int day = TODAY - 60; day <= TODAY; ++day)
	{
		Write(day);
	}
	const auto countOfLastDays = [&](int inDays) {
		int count = 0;
		for (int day = TODAY - inDays; day < TODAY; ++day)
		{
			count += std::filesystem::exists(FileOf(day)) ? 1 : 0;
		}
		return count;
	};
	// Of the 61 days written, today's file and the 30 before it remain.
	EXPECT_EQ(countOfLastDays(60), 30);
	for (const int day : {TODAY + 365, TODAY + 365, TODAY + 366, TODAY + 800, TODAY})
	{
		Write(day);
	}
	// Dates up to 800 days ahead must not cost the files of the last 27 days.
	EXPECT_EQ(countOfLastDays(27), 27);
}

TEST_F(EventLogTest, TruncatedLastLineDoesNotCorruptNewEvents)
{
	Write(TODAY);
	Write(TODAY);
	// Cuts the second event's end, including its line break. The third must start a new line, or
	// only the first would parse.
	std::filesystem::resize_file(FileOf(TODAY), std::filesystem::file_size(FileOf(TODAY)) - 9);
	Write(TODAY);
	std::ifstream file(FileOf(TODAY));
	std::string line;
	int readable = 0;
	while (std::getline(file, line))
	{
		readable += service::Document::accept(line) ? 1 : 0;
	}
	EXPECT_EQ(readable, 2);
}
