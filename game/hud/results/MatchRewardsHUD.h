#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

namespace engine
{
class Label;
}

// What the match has brought the player, on its last screen. Both hear of it when the reward comes.

// The safe that he has won, or why he has none.
class SafeRewardHUD final : public engine::Component
{
public:
	void SetWon() { ShowBlock(m_SafeWon); }
	void SetNoFreeSlot() { ShowBlock(m_SafeNoFreeSlot); }
	void SetNoReward() { ShowBlock(m_SafeNoReward); }
	// The backend has not answered in time, or there is none.
	void SetUnknown() { ShowBlock(m_SafeUnknown); }

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	void OnRewardReceived(bool inIsWon, int inSafeId, int inRankPoints);
	void ShowBlock(const engine::Ref<engine::SceneObject>& inBlock);

	engine::Ref<engine::SceneObject> m_SafeWon;
	engine::Ref<engine::SceneObject> m_SafeNoFreeSlot;
	engine::Ref<engine::SceneObject> m_SafeNoReward;
	engine::Ref<engine::SceneObject> m_SafeUnknown;
	engine::Ref<engine::SceneObject> m_SafeWonTutorial;
	engine::Ref<engine::Label> m_SafeNameText;
	engine::Ref<engine::Image> m_SafeWonImage;
	SpriteLoader::RequestHolder m_RequestHolder;
};

// How many casual matches he has won in this week, on the way to its prize.
class WeeklyRewardHUD final : public engine::Component
{
public:
	static constexpr int WeeklyVictories = 10;

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	// Of the player's record, which counts this match before the backend is asked again.
	struct StatsValues
	{
		int Total = 0;
		int Week = 0;
	};
	static StatsValues GetStatsValues(bool inIsWon);
	static void UpdateStatsValues(const StatsValues& inValues);
	void OnRewardReceived(bool inIsWon, int inSafeId, int inRankPoints);

	engine::Ref<engine::SceneObject> m_WeeklyRewardBar;
	engine::Ref<engine::Label> m_StarsNumberText;
	engine::Ref<engine::Label> m_VictoriesToClaimText;
	engine::Ref<engine::Image> m_VictoriesFillImage;
};
