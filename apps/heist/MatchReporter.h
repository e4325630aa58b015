#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

class GameReward;

// Tells the player where he has started the game how his matches go, and remembers it.
class MatchReporter final : public engine::Component
{
public:
	struct Match
	{
		std::string Map;     // empty for the lesson
		bool IsOver = false; // to its end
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
