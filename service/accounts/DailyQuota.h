#pragma once

#include "service/Clock.h"

#include <string>
#include <string_view>
#include <unordered_map>

namespace service
{

// Rate limit: a daily quota for each player or address. Kept in memory, because it only has to stop floods.
class DailyQuota
{
public:
	explicit DailyQuota(std::int64_t inMost) : m_Most(inMost) {}

	// Returns false and counts nothing if the quota would be exceeded.
	bool Take(std::string_view inWho, std::int64_t inAmount, Milliseconds inNow);

private:
	std::int64_t m_Most;
	std::int64_t m_Day = -1;
	std::unordered_map<std::string, std::int64_t> m_Taken;
};

} // namespace service
