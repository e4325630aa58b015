#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

#include <vector>

namespace engine
{
class Label;
}

// What to display for a player's rank and points.
struct RankStanding
{
	enum class RankUpgradeState : int
	{
		Normal = 0,
		Promotion = 1, // all stars earned; the next victory promotes
		Demotion = 2   // no star left; the next defeat demotes
	};

	int Category = 0;
	int TotalStars = 3;
	int Stars = 0;
	int Division = 0;
	RankUpgradeState State = RankUpgradeState::Normal;

	static constexpr int ELITE = 4; // the category without stars and divisions

	// Returns the lowest rank if the rank table is empty.
	static RankStanding Of(int inPoints, int inRankId);
	// Returns the last rank whose threshold is below inPoints. Exactly at a threshold, that is still the previous rank.
	static int RealRankId(int inPoints);
};

// Rank emblem: shield and icon of the category, its name, and the division or the position among the elite.
class RankEmblemView : public engine::Component
{
public:
	using RankUpgradeState = RankStanding::RankUpgradeState;

	void UpdateElitePosition(int inPosition);
	// Hides the position until the next rank is shown.
	void HideElitePosition();

	void HandleDestroyed() override;

protected:
	static void DescribeBase(engine::TypeDescription& outType);

	// Shows the rank without effects.
	void ShowRank(int inCategory, int inDivision, int inPriority);
	void ShowEffect(int inCategory, RankUpgradeState inState);
	virtual void ShowPictures(int inCategory, int inPriority);

	engine::Ref<engine::Image> RankEmblem;
	engine::Ref<engine::Image> RankIcon;
	engine::Ref<engine::Label> RankCategory;
	engine::Ref<engine::Label> DivisionNumb;
	engine::Ref<engine::SceneObject> EliteElements;
	engine::Ref<engine::Label> ElitePosition;
	std::vector<engine::Ref<engine::SceneObject>> Particles; // indexed by category
	engine::Ref<engine::SceneObject> PromotionParticle;
	engine::Ref<engine::SceneObject> DemotionParticle;

private:
	SpriteLoader::RequestHolder m_RequestHolderEmblem;
	SpriteLoader::RequestHolder m_RequestHolderIcon;
};
