#pragma once

#include "engine/core/Component.h"

namespace engine
{
class Label;
}

class UiRankStarsHUD;

// Rank progress after a match: stars fill or empty one by one, and a promotion or demotion is announced.
class RankProgressHUD final : public engine::Component
{
public:
	// Call it when the last screen is shown.
	void ShowProgress();

	// Return the last rank that begins at or below that number of stars, and the last one that begins below it.
	static int GetCurrentRankId(int inPoints);
	static int GetRealRankID(int inPoints);

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;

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
	engine::Ref<engine::SceneObject> m_Demotion; // warns of a possible demotion
	engine::Ref<engine::Label> m_DemotionInfoText;
	engine::Ref<engine::Label> m_StarsGainedText;
	engine::Ref<UiRankStarsHUD> m_UiRankStarsHUD; // optional

	int m_Season = 0;        // season in which the match began
	int m_NewRankPoints = 0; // stars after the match
	int m_OldRankPoints = 0; // stars before the match
	int m_CurrentRankID = 0; // rank before the match
	bool m_IsNewRankKnown = false;
};
