#pragma once

#include "game/hud/results/TeamHUDBase.h"

struct PlayerMatchStatsHolder;

// Panels for layouts that show a team as a table of its players.

class TeamHUD final : public TeamHUDBase
{
public:
	void SetHeister();
	void SetCop();
	// Empties the table.
	void SetStats(const std::vector<PlayerMatchStatsHolder>& inPlayers);
	void ResetAll() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void SetSide(bool inIsPolice);

	engine::Ref<engine::SceneObject> m_HeisterIcon;
	engine::Ref<engine::SceneObject> m_CopIcon;
	engine::Ref<engine::Label> m_CategoryText;
	engine::Ref<engine::Label> m_TotalText;
	engine::Ref<engine::Label> m_TotalKills;
	engine::Ref<engine::Label> m_TotalDeaths;
	Labels m_Kills; // one per name
	Labels m_Deaths;
	Labels m_Scores;
};

// Table of a team's players after the match, with the totals of both rounds.
class TeamFinalHUD final : public TeamHUDBase
{
public:
	// Empties the table.
	void SetStats(const std::vector<PlayerMatchStatsHolder>& inPlayers);
	void ResetAll() override;
	void SetTotalScoreRoundOneColor(const engine::Color& inColor);
	void SetTotalScoreRoundTwoColor(const engine::Color& inColor);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> m_TotalScoreRoundOne;
	engine::Ref<engine::Label> m_TotalScoreRoundTwo;
};
