#pragma once

#include "engine/core/Component.h"
#include "game/hud/results/UiRankStarsHUD.h"

// A smaller emblem, with a ring that fills on the way to the next division.
class RankEmblemControllerHUD final : public engine::Component
{
public:
	using RankUpgradeState = UiRankStarsHUD::RankUpgradeState;

	void SetRank(int inCategory, float inFill, int inDivision, RankUpgradeState inState);
	void SetEndRank(int inCategory, int inDivision);
	void UpdateElitePosition(int inPosition);
	static std::shared_ptr<engine::Sprite> LoadSprite(const std::string& inPrefix, int inCategory);

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowCategory(int inCategory, int inDivision);

	engine::Ref<engine::Image> RankEmblem;
	engine::Ref<engine::Image> RankIcon;
	engine::Ref<engine::Image> Circle;
	engine::Ref<engine::Label> RankCategory;
	engine::Ref<engine::Label> DivisionNumb;
	engine::Ref<engine::SceneObject> CircleBg;
	engine::Ref<engine::SceneObject> EliteElements;
	engine::Ref<engine::Label> ElitePosition;
	std::vector<engine::Ref<engine::SceneObject>> Particles; // by the category
	engine::Ref<engine::SceneObject> PromotionParticle;
	engine::Ref<engine::SceneObject> DemotionParticle;
};
