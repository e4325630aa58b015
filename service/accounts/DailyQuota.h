#pragma once

#include "service/Clock.h"

#include <string>
#include <string_view>
#include <unordered_map>

namespace service
{

// How much of something each may have in a day. Kept in memory: it holds back floods, not players.
class DailyQuota
{
public:
	explicit DailyQuota(std::int64_t inMost) : m_Most(inMost) {}

	// False, and nothing is counted, when that would be too much.
	bool Take(std::string_view inWho, std::int64_t inAmount, Milliseconds inNow);

private:
	std::int64_t m_Most;
	std::int64_t m_Day = -1;
	std::unordered_map<std::string, std::int64_t> m_Taken;
};

} // namespace service
