#pragma once

#include "service/Clock.h"

#include <optional>
#include <string>
#include <string_view>

namespace service
{

class Account;
class Content;

// Some numbers of a player begin anew each day, week or season. Each stretch has a number of its own, so that nothing
// has to run at midnight.
class Calendar
{
public:
	explicit Calendar(const Content& inContent) : m_Content(inContent) {}

	// The number of the present stretch; 0 for what never begins anew.
	int Version(std::string_view inStatistic, Milliseconds inNow) const;
	int Season(Milliseconds inNow) const;
	static int Week(Milliseconds inNow);
	static int Day(Milliseconds inNow);
	// When that stretch began, and when the next one does.
	std::optional<Milliseconds> Begin(std::string_view inStatistic, int inVersion) const;

private:
	const Content& m_Content;
};

// Whether another day or season has begun since the account was last here, which keeps its number under that key. None
// begins when the host's clock goes back, nor when it is put right again.
bool EnterPeriod(Account& outAccount, const std::string& inKey, int inNumber);

} // namespace service
