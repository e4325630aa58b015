#pragma once

#include "unused/backend/safes/PlayFabSafeSync.h"

#include <array>

using PlayFabDailyRewardSyncResult = PlayFabSafeSyncResult;

struct PlayFabDailyRewardCheckResult : PlayFabDailyRewardSyncResult
{
	std::array<int, 2> m_RemainingTime{}; // seconds; below 0 for an idle slot
};

struct PlayFabDailyRewardOpenSlotResult : PlayFabDailyRewardSyncResult
{
	int m_Reward = 0;
};

// The backend's response, in milliseconds.
struct PlayFabDailyRewardSyncInfoHolder
{
	int First = 0;
	int Second = 0;

	void Members(JsonMembers& ioMembers);
};

// Daily rewards: two slots that each give a reward after some time.
class PlayFabDailyRewardSync
{
public:
	static constexpr int Factor = 1000; // milliseconds in a second

	static engine::Task CheckDailyRewardsAndStartOneTask(std::shared_ptr<PlayFabDailyRewardCheckResult> outResult,
	                                                     std::string inPlayFabId);
	static engine::Task OpenDailyRewardSlotTask(int inIndex,
	                                            std::shared_ptr<PlayFabDailyRewardOpenSlotResult> outResult,
	                                            std::string inPlayFabId);
};
