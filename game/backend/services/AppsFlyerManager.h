#pragma once

#include <map>
#include <string>

// Tells the attribution service of a player's milestones, each once. Only the production title does; without the
// service nothing is sent or kept.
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
