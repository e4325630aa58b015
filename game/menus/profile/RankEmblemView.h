#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

#include <vector>

namespace engine
{
class Label;
}

// What a rank looks like with so many points.
struct RankStanding
{
	enum class RankUpgradeState : int
	{
		Normal = 0,
		Promotion = 1, // all stars are earned: the next victory leads to the next rank
		Demotion = 2   // none is left: the next defeat leads to the rank below
	};

	int Category = 0;
	int TotalStars = 3;
	int Stars = 0;
	int Division = 0;
	RankUpgradeState State = RankUpgradeState::Normal;

	static constexpr int ELITE = 4; // the category without stars and divisions

	// Without the title's table it is the lowest rank.
	static RankStanding Of(int inPoints, int inRankId);
	// The last rank that begins below so many points. Whoever stands just at the beginning of one is above it.
	static int RealRankId(int inPoints);
};

// A rank's emblem: shield and sign of its category, the category's name, and the division or an elite's place.
class RankEmblemView : public engine::Component
{
public:
	using RankUpgradeState = RankStanding::RankUpgradeState;

	void UpdateElitePosition(int inPosition);
	// Until the next rank is shown.
	void HideElitePosition();

	void HandleDestroyed() override;

protected:
	static void DescribeBase(engine::TypeDescription& outType);

	// Without effects.
	void ShowRank(int inCategory, int inDivision, int inPriority);
	void ShowEffect(int inCategory, RankUpgradeState inState);
	virtual void ShowPictures(int inCategory, int inPriority);

	engine::Ref<engine::Image> RankEmblem;
	engine::Ref<engine::Image> RankIcon;
	engine::Ref<engine::Label> RankCategory;
	engine::Ref<engine::Label> DivisionNumb;
	engine::Ref<engine::SceneObject> EliteElements;
	engine::Ref<engine::Label> ElitePosition;
	std::vector<engine::Ref<engine::SceneObject>> Particles; // by the category
	engine::Ref<engine::SceneObject> PromotionParticle;
	engine::Ref<engine::SceneObject> DemotionParticle;

private:
	SpriteLoader::RequestHolder m_RequestHolderEmblem;
	SpriteLoader::RequestHolder m_RequestHolderIcon;
};
