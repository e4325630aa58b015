#pragma once

#include "game/hud/results/TeamHUDBase.h"

struct ClientGameRoundStatsHolder;

// One row of a team's results: a safe or the kills, and the points for them.
class StatsLineHUD final : public engine::Component
{
public:
	void SetSafeScore(int inScore, bool inIsPolice);
	void SetKillsScore(int inKills, int inScore);
	void SetNotOpened() { ShowSafe(false); }
	void Reset();

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void SetOpened() { ShowSafe(true); }

private:
	void ShowSafe(bool inIsOpen);

	engine::Ref<engine::Label> m_SafeStateText;
	engine::Ref<engine::Label> m_ScoreText;
	// A row is made for safes or for kills. The elements of the other kind are unset.
	engine::Ref<engine::Label> m_KilledText;
	engine::Ref<engine::SceneObject> m_NotOpened;
	engine::Ref<engine::SceneObject> m_Opened;
};

// Results of a team in a round. After the second round, also the total of both.
class TeamResultHUD final : public TeamHUDBase
{
public:
	void ResetAll() override;
	void SetStats(const ClientGameRoundStatsHolder& inTeam, bool inIsPolice);
	void SetAll(const ClientGameRoundStatsHolder& inTeam, bool inIsPolice);

	// These do nothing on the panel of the first round.
	void SetRoundOneTotalScoreColor(const engine::Color& inColor);
	void SetFinalTotalScoreColor(const engine::Color& inColor);
	void PlayFinalScoreFX();
	engine::Label* FinalTotalScore() const { return m_FinalTotalScore.Get(); }

	void FlaresSetActive(bool inIsActive);

	static void Describe(engine::TypeDescription& outType);

private:
	static constexpr std::size_t SAFE_LINES = 3; // followed by the row for kills

	std::vector<engine::Ref<StatsLineHUD>> m_StatsLines;
	std::vector<engine::Ref<engine::SceneObject>> m_Flares;
	engine::Ref<engine::Label> m_FirstRoundScore;
	engine::Ref<engine::Label> m_FinalTotalScore;
	engine::Ref<ScreenEffect> m_FinalEffect;
};
