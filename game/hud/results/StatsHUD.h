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

// Leads the player from the end of a round to the moment in which he leaves: the banner, both teams' results, and after
// the match the winner, the podium and the last screen with his rewards. A round's end comes as a state of the match
// and as a message with the numbers; whichever comes last begins the show.
class StatsHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override { GameStarted(); }
	void OnGameStateChange() override;

private:
	using TeamStats = std::vector<ClientGameRoundStatsHolder>;

	static void GameStarted();
	void OnClientMatchStatsChanged(const TeamStats& inTeams, const ClientIndividualStatsHolder& inPlayer,
	                               float inRoundTime);

	void ShowStats();
	// Whoever came without a menu has not been told what kind of match it is, and sees it by how it ends.
	bool IsWithoutSecondRound() const;
	void ShowEndStats();
	void PrepareStats(int inRound);
	void FillTable();
	void SetUpRoundEndScreen(int inRound);
	engine::Task TellWhoWonDraw(int inRound);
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
	engine::Ref<ResultBanner> m_RoundEndPose;      // over the round's last moments
	engine::Ref<ResultBanner> m_FinalResultBanner; // of the match
	engine::Ref<engine::UiRect> m_MidArea;         // makes room for the match's banner, as the totals do
	engine::Ref<engine::UiRect> m_TotalHeister;
	engine::Ref<engine::UiRect> m_TotalCop;
	engine::Ref<engine::RawImage> m_MapBackground;
	engine::Ref<LocalizedText> m_RoundText;
	engine::Ref<engine::SceneObject> m_NextRound; // tells that the sides change

	TeamStats m_ClientGameStatsHolders; // of the round that has ended; empty while one is played
	ClientIndividualStatsHolder m_ClientIndividualStatsHolder;
	float m_RoundTime = 0.0f;
	bool m_WasFirstRound = false; // the last one that was played
	bool m_IsTableFilled = false;
};
