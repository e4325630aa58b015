#pragma once

#include "engine/core/Component.h"

class UiRankEmblemController;

namespace engine
{
class Label;
}

// After the end of a season: the rank that the player has reached, then what he gets for it.
class EndSeasonManager final : public engine::Component
{
public:
	// When the screen opens.
	void SetEndScreen();
	// The first tap turns the page, the second one takes the gold; then it is true.
	bool ScreenTouched();

	static void Describe(engine::TypeDescription& outType);

private:
	static int GoldOfTheSeason();

	engine::Ref<UiRankEmblemController> RanEmblem;
	engine::Ref<engine::Label> RankText;
	engine::Ref<engine::Label> CoinsReward;
	int _screenCount = 0;
};
