#pragma once

#include "engine/core/Component.h"

class UiRankEmblemController;

namespace engine
{
class Label;
}

// End-of-season screen: shows the player's rank, then the reward.
class EndSeasonManager final : public engine::Component
{
public:
	// Call it when the screen opens.
	void SetEndScreen();
	// The first tap turns the page. The second one claims the gold and returns true.
	bool ScreenTouched();

	static void Describe(engine::TypeDescription& outType);

private:
	static int GoldOfTheSeason();

	engine::Ref<UiRankEmblemController> RanEmblem;
	engine::Ref<engine::Label> RankText;
	engine::Ref<engine::Label> CoinsReward;
	int _screenCount = 0;
};
