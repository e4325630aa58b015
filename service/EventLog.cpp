#include "service/EventLog.h"

#include "engine/core/Log.h"

#include <nlohmann/json.hpp>

#include <filesystem>
#include <fstream>
#include <set>

namespace service
{

namespace
{

constexpr std::size_t DAYS_KEPT = 30;
constexpr std::uintmax_t RESERVED_DISK_SPACE = 256 * 1024 * 1024;

constexpr std::string_view BEFORE_DAY = "events-";
constexpr std::string_view AFTER_DAY = ".jsonl";

// The names sort by day.
std::string NameOf(Milliseconds inTime)
{
	return std::string(BEFORE_DAY) + DateText(inTime).substr(0, 10) + std::string(AFTER_DAY);
}

bool EndsAmidLine(const std::string& inFile)
{
	std::ifstream file(inFile, std::ios::binary);
	return file.seekg(-1, std::ios::end) && file.get() != '\n';
}

} // namespace

EventLog::~EventLog()
{
	OpenDay(-1);
}

void EventLog::OpenDay(int inDay)
{
	if (m_File != nullptr)
	{
		std::fclose(m_File);
		m_File = nullptr;
	}
	m_Day = inDay;
	if (inDay < 0)
	{
		return;
	}
	DeleteOldDays(inDay);
	const std::string name = FileOf(inDay);
	const bool isTorn = EndsAmidLine(name);
	m_File = std::fopen(name.c_str(), "ae");
	if (m_File == nullptr)
	{
		engine::Log::Error("Events cannot be written to " + name);
	}
	else if (isTorn)
	{
		std::fputc('\n', m_File); // ends a line cut off by a crash
	}
}

std::string EventLog::FileOf(int inDay) const
{
	return m_Folder + "/" + NameOf(inDay * DAY);
}

void EventLog::DeleteOldDays(int inToday) const
{
	std::set<std::string> earlier;
	std::error_code problem; // ignored; the next day tries again
	for (const auto& entry : std::filesystem::directory_iterator(m_Folder, problem))
	{
		const std::string name = entry.path().filename();
		if (name.starts_with(BEFORE_DAY) && name.ends_with(AFTER_DAY) && name < NameOf(inToday * DAY))
		{
			earlier.insert(name);
		}
	}
	// Counts the files instead of comparing dates, because a clock that is ahead would delete all of them.
	while (earlier.size() > DAYS_KEPT)
	{
		std::filesystem::remove(m_Folder + "/" + *earlier.begin(), problem);
		earlier.erase(earlier.begin());
	}
}

bool EventLog::Write(PlayerId inPlayer, const std::string& inName, const Document& inBody, Milliseconds inNow)
{
	const Document line = {
	    {"Time", DateText(inNow)}, {"Player", PlayerIdText(inPlayer)}, {"Event", inName}, {"Body", inBody}};
	const std::string text = line.dump() + "\n";
	if (!m_Allowed.Take(PlayerIdText(inPlayer), static_cast<std::int64_t>(text.size()), inNow))
	{
		return false;
	}
	if (const auto day = static_cast<int>(inNow / DAY); day != m_Day)
	{
		OpenDay(day);
	}
	if (m_File != nullptr && m_HasRoom)
	{
		std::fwrite(text.data(), 1, text.size(), m_File);
	}
	return true;
}

void EventLog::Flush()
{
	if (m_File != nullptr)
	{
		std::fflush(m_File);
	}
	std::error_code problem;
	const std::filesystem::space_info disk = std::filesystem::space(m_Folder, problem);
	const bool hasRoom = problem || disk.available > RESERVED_DISK_SPACE;
	if (m_HasRoom && !hasRoom)
	{
		engine::Log::Warning("The disk is nearly full: no events are written");
	}
	m_HasRoom = hasRoom;
}

} // namespace service
