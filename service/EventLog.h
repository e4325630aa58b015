#pragma once

#include "service/Clock.h"
#include "service/Document.h"
#include "service/accounts/DailyQuota.h"
#include "service/accounts/PlayerId.h"

#include <cstdio>
#include <string>

namespace service
{

// Analytics (telemetry) events from the clients, as JSON lines in one file per day. Keeps the latest 30 files besides
// today's.
class EventLog
{
public:
	explicit EventLog(const std::string& inFolder) : m_Folder(inFolder) {}
	~EventLog();
	EventLog(const EventLog&) = delete;
	EventLog& operator=(const EventLog&) = delete;

	// Returns false if the event exceeds the player's daily quota.
	bool Write(PlayerId inPlayer, const std::string& inName, const Document& inBody, Milliseconds inNow);
	// Writes the buffered lines to the file, and checks the free disk space.
	void Flush();
	// False if the disk is nearly full. The rest is reserved for more important data, such as accounts.
	bool HasDiskSpace() const { return m_HasRoom; }

private:
	void OpenDay(int inDay);
	void DeleteOldDays(int inToday) const;
	std::string FileOf(int inDay) const;

	std::string m_Folder;
	std::FILE* m_File = nullptr;
	int m_Day = -1;
	bool m_HasRoom = true;
	DailyQuota m_Allowed{1024 * 1024};
};

} // namespace service
