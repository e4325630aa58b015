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

// Header of the last screen: victory or defeat, the level, and the duration.
class FinalResultHUD final : public engine::Component
{
public:
	// Called after each round. The result is only shown when the reward for the match has arrived.
	void SetFinalResult(const std::vector<ClientGameRoundStatsHolder>& inTeams, float inRoundTime);
	engine::Task ShowFinalFX(bool inIsWon, bool inHasSound);

	static std::string GetLevelName();
	// Returns minutes and seconds, such as "03:05". Drops full hours.
	static std::string ConvertToTimeString(float inSeconds);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task SetFinalText(bool inIsDraw, int inTaskID);

	engine::Ref<engine::Label> m_FinalResulText;
	engine::Ref<engine::Image> m_FinalResulGradient;
	engine::Ref<engine::Label> m_LevelNameText; // this and the next one are optional
	engine::Ref<engine::Label> m_MatchTimeText;
	engine::Ref<ScreenEffect> m_VictoryFX;
	engine::Ref<ScreenEffect> m_DefeatFX;

	int m_TaskID = 0; // latest round; tasks of older ones end
};
