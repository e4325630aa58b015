/*
 * Plays a rewarded video through the ad service and tells the caller the outcome as a number. The
 * caller's callback waits in _onCompleted until the ad ends, or runs at once if no video is ready.
 */
#include "game/backend/services/EngineRewardedVideos.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/backend/account/PlayFabTitleIds.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/OutsideServices.h"

using engine::Log;

namespace
{

const engine::Registration<EngineRewardedVideos> REWARDED_VIDEOS("EngineRewardedVideos");

constexpr const char* PLACEMENT = "rewardedVideo";

} // namespace

void EngineRewardedVideos::HandleCreated()
{
	Singleton::HandleCreated();
	// Read once, so the title id must be set before this object is created.
	_showRealAds = BackendService::Current().TitleId() == PlayFabTitleIds::Ostrane;
	if (VideoAdService* videos = VideoAdService::Current())
	{
		videos->Initialize({}, !_showRealAds);
	}
}

bool EngineRewardedVideos::IsReady() const
{
	VideoAdService* videos = VideoAdService::Current();
	return videos != nullptr && videos->IsReady(PLACEMENT);
}

void EngineRewardedVideos::ShowRewardedAd(OnCompleted inOnCompleted)
{
	_onCompleted = std::move(inOnCompleted);
	if (!IsReady())
	{
		Log::Warning("Video not available. Proceed to open safe...");
		// Runs the callback before ShowRewardedAd returns.
		Complete(1);
		return;
	}
	VideoAdService::Current()->Show(PLACEMENT, [self = engine::Ref(this)](VideoAdService::Result inResult) {
		constexpr std::pair<const char*, int> RESULTS[] = {{"The ad failed to be shown.", -1},
		                                                   {"The ad was skipped before reaching the end.", 0},
		                                                   {"The ad was successfully shown.", 1}};
		// The enum value is the index, so the rows must keep the order of VideoAdService::Result:
		// value 1 gives the second row, code 0.
		const auto& [text, code] = RESULTS[static_cast<int>(inResult)];
		Log::Warning(text);
		if (self)
		{
			self->Complete(code);
		}
	});
}

void EngineRewardedVideos::Complete(int inResult)
{
	// Emptied before the call, so that the callback can request another ad without losing the new
	// callback.
	if (const OnCompleted onCompleted = std::exchange(_onCompleted, nullptr))
	{
		onCompleted(inResult);
	}
}
