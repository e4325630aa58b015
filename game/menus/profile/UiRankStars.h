#pragma once

#include "game/menus/profile/RankEmblemView.h"

// Rank emblem with a row of stars.
class UiRankStars : public RankEmblemView
{
public:
	void SetRank(int inCategory, int inTotalStars, int inStars, int inDivision, RankUpgradeState inState);
	void SetRank(const RankStanding& inStanding);
	// For the result of a season. Doesn't change the stars.
	void SetEndRank(int inCategory, int inDivision);

	static void Describe(engine::TypeDescription& outType);

protected:
	// Returns the positions of the stars in the row, in the order in which they are earned.
	static const std::vector<int>& SlotsFor(int inTotalStars);
	void SetStar(int inSlot, bool inIsFull);
	virtual std::shared_ptr<engine::Sprite> StarPicture(bool inIsFull) const;

	engine::Ref<engine::SceneObject> CircleBg;
	std::vector<engine::Ref<engine::Image>> RankStars; // seven positions
	engine::Ref<engine::SceneObject> BannerImage;
	int m_Priority = AssetBundlePriority::ImportantTextures; // load priority of its images
};
