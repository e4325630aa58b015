#pragma once

#include "game/core/scene/Singleton.h"

#include <functional>

// Videos for which the player gets something. Where no video can be shown he gets it without one.
class EngineRewardedVideos final : public Singleton<EngineRewardedVideos>
{
public:
	// 1 for a video that was watched, 0 for a skipped one, -1 when it could not be shown.
	using OnCompleted = std::function<void(int)>;

	bool IsReady() const;
	// One at a time: a second request takes the place of the first.
	void ShowRewardedAd(OnCompleted inOnCompleted);

	void HandleCreated() override;

private:
	void Complete(int inResult);

	bool _showRealAds = false;
	OnCompleted _onCompleted;
};
