#pragma once

#include "game/core/scene/Singleton.h"

#include <functional>

// Rewarded video ads. If no video is available, the player gets the reward without one.
class EngineRewardedVideos final : public Singleton<EngineRewardedVideos>
{
public:
	// Gets 1 for a watched video, 0 for a skipped one and -1 if it failed to play.
	using OnCompleted = std::function<void(int)>;

	bool IsReady() const;
	// One at a time: a second request replaces the first.
	void ShowRewardedAd(OnCompleted inOnCompleted);

	void HandleCreated() override;

private:
	void Complete(int inResult);

	bool _showRealAds = false;
	OnCompleted _onCompleted;
};
