#include "service/accounts/Calendar.h"

#include "service/accounts/Account.h"
#include "service/content/Content.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <vector>

namespace service
{

namespace
{

enum class Period
{
	Ever,
	Day,
	Week,
	Season
};

Period PeriodOf(std::string_view inStatistic)
{
	constexpr std::pair<std::string_view, Period> STRETCHES[] = {
	    {"DailyVictories", Period::Day}, {"DailyVictoriesSpend", Period::Day}, {"WeekCasualVictories", Period::Week},
	    {"ElitePoints", Period::Season}, {"EliteWins", Period::Season},
	};
	const auto found = std::find_if(std::begin(STRETCHES), std::end(STRETCHES),
	                                [&](const auto& inRow) { return inRow.first == inStatistic; });
	return found != std::end(STRETCHES) ? found->second : Period::Ever;
}

// 1970 began on a Thursday.
constexpr Milliseconds FIRST_MONDAY = 4 * DAY;

} // namespace

int Calendar::Day(Milliseconds inNow)
{
	return static_cast<int>(inNow / DAY);
}

int Calendar::Week(Milliseconds inNow)
{
	return static_cast<int>((inNow - FIRST_MONDAY) / WEEK);
}

int Calendar::Season(Milliseconds inNow) const
{
	return static_cast<int>(std::max<Milliseconds>(inNow - m_Content.FirstSeason, 0) / m_Content.SeasonLength);
}

int Calendar::Version(std::string_view inStatistic, Milliseconds inNow) const
{
	switch (PeriodOf(inStatistic))
	{
	case Period::Day:
		return Day(inNow);
	case Period::Week:
		return Week(inNow);
	case Period::Season:
		return Season(inNow);
	case Period::Ever:
		return 0;
	}
	return 0;
}

std::optional<Milliseconds> Calendar::Begin(std::string_view inStatistic, int inVersion) const
{
	switch (PeriodOf(inStatistic))
	{
	case Period::Day:
		return inVersion * DAY;
	case Period::Week:
		return FIRST_MONDAY + inVersion * WEEK;
	case Period::Season:
		return m_Content.FirstSeason + inVersion * m_Content.SeasonLength;
	case Period::Ever:
		return std::nullopt;
	}
	return std::nullopt;
}

bool EnterPeriod(Account& outAccount, const std::string& inKey, int inNumber)
{
	// The numbers since the last new period: whenever the clock went back, a lower one follows. A new period clears
	// them, even higher ones: the clock may have been years ahead, and those periods are still to come.
	const Document stored = outAccount.Value(inKey);
	std::vector<int> seen = stored.is_array()    ? stored.get<std::vector<int>>()
	                        : stored.is_number() ? std::vector{stored.get<int>()}
	                                             : std::vector{inNumber};
	const bool isSeen = std::find(seen.begin(), seen.end(), inNumber) != seen.end();
	const bool hasBegun = !isSeen && inNumber > seen.back();
	std::erase_if(seen, [&](int inSeen) { return hasBegun || inSeen <= inNumber; });
	seen.push_back(inNumber);
	outAccount.SetValue(inKey, seen.size() > 1 ? Document(seen) : Document(inNumber));
	return hasBegun;
}

} // namespace service
