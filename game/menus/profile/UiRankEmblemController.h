#pragma once

#include "game/menus/profile/RankEmblemView.h"

// Rank emblem in a ring that shows the progress to the next division.
class UiRankEmblemController : public RankEmblemView
{
public:
	// inFill is the filled part of the ring, 0 to 1.
	void SetRank(int inCategory, float inFill, int inDivision, RankUpgradeState inState);
	// For the result of a season: hides the ring and shows no effects.
	void SetEndRank(int inCategory, int inDivision);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Image> Circle;
	engine::Ref<engine::SceneObject> CircleBg;
};
