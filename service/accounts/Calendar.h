#pragma once

#include "service/Clock.h"

#include <optional>
#include <string>
#include <string_view>

namespace service
{

class Account;
class Content;

// Some statistics reset every day, week or season. Each period has its own version number, so no job has to run at
// midnight.
class Calendar
{
public:
	explicit Calendar(const Content& inContent) : m_Content(inContent) {}

	// Returns the number of the current period, or 0 if the statistic never resets.
	int Version(std::string_view inStatistic, Milliseconds inNow) const;
	int Season(Milliseconds inNow) const;
	static int Week(Milliseconds inNow);
	static int Day(Milliseconds inNow);
	// Returns when a period begins, or std::nullopt if the statistic never resets.
	std::optional<Milliseconds> Begin(std::string_view inStatistic, int inVersion) const;

private:
	const Content& m_Content;
};

// Returns whether a new day or season has begun since the player's last visit, and stores its number under inKey. A
// system clock that goes back and is corrected again does not begin a period twice.
bool EnterPeriod(Account& outAccount, const std::string& inKey, int inNumber);

} // namespace service
