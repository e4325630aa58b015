#pragma once

#include "game/hud/status/HUDBase.h"
#include "game/stats/records/ClientGameRoundStatsHolder.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"

#include <vector>

namespace engine
{
class RawImage;
class UiRect;
} // namespace engine

class EndScreenHUD;
class FinalResultHUD;
class LocalizedText;
class RankProgressHUD;
class ResultBanner;
class StatsHolderHUD;

// Post-match flow, from the end of a round until the player leaves: the banner, the results of both teams, and after
// the match the winner, the podium (MVP) and the last screen with the rewards. The end of a round arrives as a match
// state and as a message with the statistics; the later one starts the screens.
class StatsHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override;
	void OnGameStateChange() override;

private:
	using TeamStats = std::vector<ClientGameRoundStatsHolder>;

	static void GameStarted();
	void OnClientMatchStatsChanged(const TeamStats& inTeams, const ClientIndividualStatsHolder& inPlayer,
	                               float inRoundTime);

	void ShowStats();
	// Whether the match has only one round. Clients that joined without the menu don't know the type of the match. For
	// them it depends on the round in which the match ends.
	bool IsWithoutSecondRound() const;
	void ShowEndStats();
	void PrepareStats(int inRound);
	void FillTable();
	void SetUpRoundEndScreen(int inRound);
	engine::Task UpdateDrawResult(int inRound);
	engine::Task ShowElements(const char* inName);

	engine::Task StartEndScreen();
	void ShowFinalResult();
	void SetUpMatchEndScreen();
	void ShowMVP();
	void ShowFinalStats();
	void PlayRoundEndChatter(bool inIsFinal);
	static void SetBackgroundColor(engine::RawImage& outImage, bool inIsWon);

	engine::Ref<StatsHolderHUD> m_StatsHolder;
	engine::Ref<RankProgressHUD> m_RankProgress;
	engine::Ref<EndScreenHUD> m_EndScreen;
	engine::Ref<FinalResultHUD> m_FinalResult;
	engine::Ref<ResultBanner> m_RoundEndPose;      // shown during the round's last moments
	engine::Ref<ResultBanner> m_FinalResultBanner; // for the match
	engine::Ref<engine::UiRect> m_MidArea;         // these three shrink for the match's banner
	engine::Ref<engine::UiRect> m_TotalHeister;
	engine::Ref<engine::UiRect> m_TotalCop;
	engine::Ref<engine::RawImage> m_MapBackground;
	engine::Ref<LocalizedText> m_RoundText;
	engine::Ref<engine::SceneObject> m_NextRound; // announces the change of sides

	TeamStats m_ClientGameStatsHolders; // of the last round; empty during a round
	ClientIndividualStatsHolder m_ClientIndividualStatsHolder;
	float m_RoundTime = 0.0f;
	bool m_WasFirstRound = false; // whether the last round was the first one
	// False for clients that reconnected in `Stats`: they have no character, and so no side.
	bool m_IsTableFilled = false;
};
