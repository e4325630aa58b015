#include "service/accounts/DailyQuota.h"

namespace service
{

bool DailyQuota::Take(std::string_view inWho, std::int64_t inAmount, Milliseconds inNow)
{
	if (const std::int64_t day = inNow / DAY; day != m_Day)
	{
		m_Day = day;
		m_Taken.clear();
	}
	std::int64_t& taken = m_Taken[std::string(inWho)];
	const bool isLeft = taken + inAmount <= m_Most;
	taken += isLeft ? inAmount : 0;
	return isLeft;
}

} // namespace service
