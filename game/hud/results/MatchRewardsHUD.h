#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

namespace engine
{
class Label;
}

// Rewards on the last screen of a match. Both components are updated when the reward arrives.

// The safe (loot box) that the player has won, or the reason why there is none.
class SafeRewardHUD final : public engine::Component
{
public:
	void SetWon() { ShowBlock(m_SafeWon); }
	void SetNoFreeSlot() { ShowBlock(m_SafeNoFreeSlot); }
	void SetNoReward() { ShowBlock(m_SafeNoReward); }
	// The backend has not responded in time, or there is none.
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

// Number of casual matches that the player has won this week, on the way to the weekly prize.
class WeeklyRewardHUD final : public engine::Component
{
public:
	static constexpr int WeeklyVictories = 10;

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;

private:
	// The player's victories, from the local statistics. These already count this match, before they are loaded from
	// the backend again.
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
