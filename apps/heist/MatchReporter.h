#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

class GameReward;

// Reports the progress of matches in the terminal, and keeps their results.
class MatchReporter final : public engine::Component
{
public:
	struct Match
	{
		std::string Map;     // empty for the tutorial
		bool IsOver = false; // played to the end
		bool IsWon = false;
	};

	const std::vector<Match>& Matches() const { return m_Matches; }

	void HandleUpdate() override;

private:
	void HandleReward(bool inIsWon, int inSafe, int inRankPoints);

	std::vector<Match> m_Matches;
	bool m_IsPlaying = false;
	engine::Ref<GameReward> m_Reward; // of the present match
};
