#pragma once

#include "game/menus/profile/RankEmblemView.h"

// An emblem over the row of the rank's stars.
class UiRankStars : public RankEmblemView
{
public:
	void SetRank(int inCategory, int inTotalStars, int inStars, int inDivision, RankUpgradeState inState);
	void SetRank(const RankStanding& inStanding);
	// What a season has brought; the stars stay as they are.
	void SetEndRank(int inCategory, int inDivision);

	static void Describe(engine::TypeDescription& outType);

protected:
	// In which places of the row the stars of a rank stand, in the order in which they are earned.
	static const std::vector<int>& SlotsFor(int inTotalStars);
	void SetStar(int inSlot, bool inIsFull);
	virtual std::shared_ptr<engine::Sprite> StarPicture(bool inIsFull) const;

	engine::Ref<engine::SceneObject> CircleBg;
	std::vector<engine::Ref<engine::Image>> RankStars; // seven places
	engine::Ref<engine::SceneObject> BannerImage;
	int m_Priority = AssetBundlePriority::ImportantTextures; // of its pictures
};
