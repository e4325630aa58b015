#pragma once

#include "engine/core/Component.h"

namespace engine
{
class Label;
}

class UiRankStarsHUD;

// What the match has done to the player's rank: stars fill or empty one by one, and a new league is named.
class RankProgressHUD final : public engine::Component
{
public:
	// Once the last screen is there.
	void ShowProgress();

	// The last rank that begins at or below so many stars, and the last one that begins below.
	static int GetCurrentRankId(int inPoints);
	static int GetRealRankID(int inPoints);

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	void OnRewardReceived(bool inIsWon, int inSafeId, int inRankPoints);
	void UpdatedRankPoints(int inPoints, int inRankId);
	void SetRankProgress(int inNewPoints, int inOldPoints, int inRankId);

	void BeginNewSeason();

	engine::Task ShowProgressInternal();
	engine::Task ShowStarsAndRankMotion();
	engine::Task ShowRankMotion(engine::Ref<engine::SceneObject> inPanel, engine::Ref<engine::Label> inText);

	engine::Ref<engine::SceneObject> m_RankRoot;
	engine::Ref<engine::SceneObject> m_RankEmblem;
	engine::Ref<engine::SceneObject> m_CasualRoot; // for casual matches and new players
	engine::Ref<engine::SceneObject> m_RankPromotion;
	engine::Ref<engine::Label> m_PromotionText;
	engine::Ref<engine::SceneObject> m_RankDemotion;
	engine::Ref<engine::Label> m_DemotionText;
	engine::Ref<engine::SceneObject> m_WinStreak;
	engine::Ref<engine::SceneObject> m_Demotion; // warns of one
	engine::Ref<engine::Label> m_DemotionInfoText;
	engine::Ref<engine::Label> m_StarsGainedText;
	engine::Ref<UiRankStarsHUD> m_UiRankStarsHUD; // may be none

	int m_Season = 0;        // in which the match began
	int m_NewRankPoints = 0; // after the match
	int m_OldRankPoints = 0; // before it
	int m_CurrentRankID = 0; // the same
	bool m_IsNewRankKnown = false;
};
