#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

#include <vector>

namespace engine
{
class Label;
}

class ScreenEffect;

// A rank's emblem over the row of its stars.
class UiRankStarsHUD final : public engine::Component
{
public:
	enum class RankUpgradeState : int
	{
		Normal = 0,
		Promotion = 1,
		Demotion = 2
	};

	void SetRank(int inCategory, int inTotalStars, int inStars, int inDivision, RankUpgradeState inState);
	// Without stars and effects.
	void SetEndRank(int inCategory, int inDivision);
	void UpdateElitePosition(int inPosition);
	// One star after the other, up or down.
	engine::Task ShowStars(int inCategory, int inTotalStars, int inStars, int inOldStars);
	const std::shared_ptr<engine::Sprite>& GetStar(bool inIsFull) const { return inIsFull ? m_StarFull : m_StarEmpty; }

	static void Describe(engine::TypeDescription& outType);
	void HandleDestroyed() override;

private:
	void ShowCategory(int inCategory);
	void ShowDivision(int inCategory, int inDivision);
	void SetStar(int inSlot, bool inIsFull);

	engine::Ref<engine::Image> m_RankEmblem;
	engine::Ref<engine::Image> m_RankIcon;
	engine::Ref<engine::Label> m_RankCategory;
	engine::Ref<engine::Label> m_DivisionNumb;
	engine::Ref<engine::SceneObject> m_EliteElements;
	engine::Ref<engine::Label> m_ElitePosition;
	std::vector<engine::Ref<engine::SceneObject>> m_Particles; // by the category
	engine::Ref<engine::SceneObject> m_PromotionParticle;
	engine::Ref<engine::SceneObject> m_DemotionParticle;
	std::vector<engine::Ref<engine::Image>> m_RankStars; // seven places
	std::vector<engine::Ref<ScreenEffect>> m_RankStarsAdd;
	std::vector<engine::Ref<ScreenEffect>> m_RankStarsSubstract;
	engine::Ref<engine::SceneObject> m_BannerImage;
	std::shared_ptr<engine::Sprite> m_StarEmpty;
	std::shared_ptr<engine::Sprite> m_StarFull;

	SpriteLoader::RequestHolder m_RequestHolderEmblem;
	SpriteLoader::RequestHolder m_RequestHolderIcon;
};
