/*
 * Runs the two cloud functions for daily rewards through RunSlotFunction. Each method supplies the
 * function's name, its parameter and a lambda that puts the answer into outResult.
 */
#include "unused/backend/safes/PlayFabDailyRewardSync.h"

#include "game/core/data/JsonRecord.h"
#include "unused/backend/safes/SlotFunction.h"

namespace
{

// Rounds down to whole seconds: 1999 gives 1 and 999 gives 0. Negative values mark an idle slot
// and pass unchanged, because -1 / 1000 would be 0 and look like a slot with no time left.
int ToSeconds(int inMilliseconds)
{
	return inMilliseconds >= 0 ? inMilliseconds / PlayFabDailyRewardSync::Factor : inMilliseconds;
}

} // namespace

void PlayFabDailyRewardSyncInfoHolder::Members(JsonMembers& ioMembers)
{
	ioMembers("First", First);
	ioMembers("Second", Second);
}

engine::Task
PlayFabDailyRewardSync::CheckDailyRewardsAndStartOneTask(std::shared_ptr<PlayFabDailyRewardCheckResult> outResult,
                                                         std::string inPlayFabId)
{
	// outResult is copied, not moved, because the lambda in the same call captures it and the
	// order in which arguments are evaluated is not fixed.
	return RunSlotFunction("CheckDailyRewardsAndEventuallyStartOne", Json::Object(), outResult, std::move(inPlayFabId),
	                       [outResult](const Json& inAnswer) {
		                       PlayFabDailyRewardSyncInfoHolder info;
		                       JsonRecord::Read(inAnswer, info);
		                       outResult->m_RemainingTime = {ToSeconds(info.First), ToSeconds(info.Second)};
	                       });
}

engine::Task PlayFabDailyRewardSync::OpenDailyRewardSlotTask(
    int inIndex, std::shared_ptr<PlayFabDailyRewardOpenSlotResult> outResult, std::string inPlayFabId)
{
	return RunSlotFunction("OpenDailyRewardSlot", Json::Object{{"Index", inIndex}}, outResult, std::move(inPlayFabId),
	                       [outResult](const Json& inAnswer) { JsonRecord::Read(inAnswer, outResult->m_Reward); });
}
