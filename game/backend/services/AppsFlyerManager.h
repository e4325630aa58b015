#pragma once

#include <map>
#include <string>

// Reports a player's milestones to the attribution service. Only in the production title. Without the service nothing
// is sent or stored.
class AppsFlyerManager
{
public:
	static void Init();

	static void TrackEvent(const std::string& inName);
	static void TrackRichEvent(const std::string& inName, const std::map<std::string, std::string>& inValues);

	static void QuickMacthStartedEvent();
	static void RankedMatchStartedEvent();
	static void AnyMatchStartedEvent();
	static void DailyMatch();
	static void QuickMacthWonEvent();
	static void DailyLogin();
	static void GoldStoreVisited();
	static void UserSpentGold(int inAmount);
	static void UserSpentCash(int inAmount);
	static void RankReached(int inRankId);

private:
	static bool IsOn();
	static void CountUpTo(const char* inKey, int inLimit, int inAmount, const std::string& inEvent);
	static void OnceADay(const char* inKey, const std::string& inEvent);

	static inline bool _afEnabled = false;
	static inline bool _isInit = false;
};
