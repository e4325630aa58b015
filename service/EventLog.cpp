#include "service/EventLog.h"

#include "engine/core/Log.h"

#include <nlohmann/json.hpp>

namespace service
{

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
	const std::string name = m_Folder + "/events-" + DateText(inDay * DAY).substr(0, 10) + ".jsonl";
	m_File = std::fopen(name.c_str(), "ae");
	if (m_File == nullptr)
	{
		engine::Log::Error("Events cannot be written to " + name);
	}
}

void EventLog::Write(PlayerId inPlayer, const std::string& inName, const Json& inBody, Milliseconds inNow)
{
	const auto day = static_cast<int>(inNow / DAY);
	if (day != m_Day)
	{
		OpenDay(day);
	}
	if (m_File != nullptr)
	{
		const Json line = {
		    {"Time", DateText(inNow)}, {"Player", PlayerIdText(inPlayer)}, {"Event", inName}, {"Body", inBody}};
		const std::string text = line.dump() + "\n";
		std::fwrite(text.data(), 1, text.size(), m_File);
	}
}

void EventLog::Flush()
{
	if (m_File != nullptr)
	{
		std::fflush(m_File);
	}
}

} // namespace service
