#pragma once

#include "engine/core/Task.h"
#include "game/menus/profile/UiRankStars.h"

class ScreenEffect;

// Rank emblem at the end of a match, which adds and removes stars one by one.
class UiRankStarsHUD final : public UiRankStars
{
public:
	UiRankStarsHUD() { m_Priority = AssetBundlePriority::PlayerFPV; }

	engine::Task ShowStars(int inCategory, int inTotalStars, int inStars, int inOldStars);
	const std::shared_ptr<engine::Sprite>& GetStar(bool inIsFull) const { return inIsFull ? m_StarFull : m_StarEmpty; }

	static void Describe(engine::TypeDescription& outType);

private:
	std::shared_ptr<engine::Sprite> StarPicture(bool inIsFull) const override { return GetStar(inIsFull); }

	std::vector<engine::Ref<ScreenEffect>> m_RankStarsAdd;
	std::vector<engine::Ref<ScreenEffect>> m_RankStarsSubstract;
	std::shared_ptr<engine::Sprite> m_StarEmpty;
	std::shared_ptr<engine::Sprite> m_StarFull;
};
