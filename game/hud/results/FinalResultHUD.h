#pragma once

#include "engine/core/Component.h"
#include "game/stats/records/ClientGameRoundStatsHolder.h"

#include <string>
#include <vector>

namespace engine
{
class Image;
class Label;
} // namespace engine

class ScreenEffect;

// The head of the last screen: won or lost, where, and how long it took.
class FinalResultHUD final : public engine::Component
{
public:
	// After each round; the words wait for the match's reward.
	void SetFinalResult(const std::vector<ClientGameRoundStatsHolder>& inTeams, float inRoundTime);
	engine::Task ShowFinalFX(bool inIsWon);

	static std::string GetLevelName();
	// "03:05", without whole hours.
	static std::string ConvertToTimeString(float inSeconds);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task SetFinalText(bool inIsDraw, int inTaskID);

	engine::Ref<engine::Label> m_FinalResulText;
	engine::Ref<engine::Image> m_FinalResulGradient;
	engine::Ref<engine::Label> m_LevelNameText; // these two may be none
	engine::Ref<engine::Label> m_MatchTimeText;
	engine::Ref<ScreenEffect> m_VictoryFX;
	engine::Ref<ScreenEffect> m_DefeatFX;

	int m_TaskID = 0; // of the latest round; older ones write nothing any more
};
