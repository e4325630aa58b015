#include "service/EventLog.h"

#include "engine/core/Log.h"

#include <nlohmann/json.hpp>

#include <filesystem>
#include <set>

namespace service
{

namespace
{

constexpr int DAYS_KEPT = 30;
constexpr std::uintmax_t ROOM_FOR_ACCOUNTS = 256 * 1024 * 1024;

constexpr std::string_view BEFORE_DAY = "events-";
constexpr std::string_view AFTER_DAY = ".jsonl";

// Their order is that of the days.
std::string NameOf(Milliseconds inTime)
{
	return std::string(BEFORE_DAY) + DateText(inTime).substr(0, 10) + std::string(AFTER_DAY);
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
	m_File = std::fopen(FileOf(inDay).c_str(), "ae");
	if (m_File == nullptr)
	{
		engine::Log::Error("Events cannot be written to " + FileOf(inDay));
	}
}

std::string EventLog::FileOf(int inDay) const
{
	return m_Folder + "/" + NameOf(inDay * DAY);
}

void EventLog::DeleteOldDays(int inToday) const
{
	std::set<std::string> earlier;
	std::error_code problem; // it is tried again tomorrow
	for (const auto& entry : std::filesystem::directory_iterator(m_Folder, problem))
	{
		const std::string name = entry.path().filename();
		if (name.starts_with(BEFORE_DAY) && name.ends_with(AFTER_DAY) && name < NameOf(inToday * DAY))
		{
			earlier.insert(name);
		}
	}
	if (earlier.empty())
	{
		return;
	}
	// Reckoned from the last day with events: our clock may have gone ahead by a year since then.
	const Milliseconds last = TimeOfDay(earlier.rbegin()->substr(BEFORE_DAY.size(), 10));
	for (const std::string& name : earlier)
	{
		if (name < NameOf(last - DAYS_KEPT * DAY))
		{
			std::filesystem::remove(m_Folder + "/" + name, problem);
		}
	}
}

bool EventLog::Write(PlayerId inPlayer, const std::string& inName, const Json& inBody, Milliseconds inNow)
{
	const Json line = {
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
	const bool hasRoom = problem || disk.available > ROOM_FOR_ACCOUNTS;
	if (m_HasRoom && !hasRoom)
	{
		engine::Log::Warning("The disk is nearly full: no events are written");
	}
	m_HasRoom = hasRoom;
}

} // namespace service
