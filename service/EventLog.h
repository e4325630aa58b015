#pragma once

#include "service/Clock.h"
#include "service/Json.h"
#include "service/accounts/DailyQuota.h"
#include "service/accounts/PlayerId.h"

#include <cstdio>
#include <string>

namespace service
{

// What players' programs tell of their matches and menus, one JSON line each, in a file a day. Those of the last 30
// days with any events are kept.
class EventLog
{
public:
	explicit EventLog(const std::string& inFolder) : m_Folder(inFolder) {}
	~EventLog();
	EventLog(const EventLog&) = delete;
	EventLog& operator=(const EventLog&) = delete;

	// False when the player has used up what he may write in a day.
	bool Write(PlayerId inPlayer, const std::string& inName, const Json& inBody, Milliseconds inNow);
	// To the file; until then the lines wait in memory.
	void Flush();
	// On the disk, for what is not worth as much as the accounts.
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
