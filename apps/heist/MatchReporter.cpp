#include "apps/heist/MatchReporter.h"

#include "apps/heist/Terminal.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GameMode.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/stats/results/GameReward.h"

namespace
{

const engine::Registration<MatchReporter> MATCH_REPORTER_REGISTRATION("MatchReporter");

// Returns the localized name of the map, or its scene name if it has none.
std::string PresentMap()
{
	const std::string& map = engine::Scenes::Active().Name();
	return TextLocalization::TextBase::GetRaw(map).value_or(map);
}

} // namespace

void MatchReporter::HandleUpdate()
{
	if (GameReward* reward = GameReward::Instance(); reward != m_Reward.Get())
	{
		m_Reward = reward;
		if (reward != nullptr)
		{
			reward->OnRewardReceived.Add(this, &MatchReporter::HandleReward);
		}
	}
	const bool wasPlaying = m_IsPlaying;
	m_IsPlaying = GameManager::CurrentGameMode() != nullptr && (wasPlaying || GameManager::IsGameRunning());
	if (m_IsPlaying && !wasPlaying)
	{
		const bool isLesson = GameDefs::GameMode::IsTutorial();
		m_Matches.push_back({.Map = isLesson ? "" : PresentMap()});
		Terminal::Tell(isLesson ? "The tutorial begins" : "Your match begins: " + m_Matches.back().Map);
	}
}

void MatchReporter::HandleReward(bool inIsWon, int, int)
{
	if (m_Matches.empty())
	{
		return;
	}
	Match& match = m_Matches.back();
	match.IsOver = true;
	match.IsWon = inIsWon;
	Terminal::Tell(match.Map.empty() ? "The tutorial is over" : inIsWon ? "Your team has won" : "Your team has lost");
}
