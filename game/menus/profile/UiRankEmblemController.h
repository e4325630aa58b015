#pragma once

#include "game/menus/profile/RankEmblemView.h"

// An emblem in a ring that fills on the way to the next division.
class UiRankEmblemController : public RankEmblemView
{
public:
	// The filled part of the ring, 0 to 1.
	void SetRank(int inCategory, float inFill, int inDivision, RankUpgradeState inState);
	// What a season has brought, without ring and effects.
	void SetEndRank(int inCategory, int inDivision);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Image> Circle;
	engine::Ref<engine::SceneObject> CircleBg;
};
