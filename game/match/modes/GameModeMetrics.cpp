#include "game/match/modes/GameModeMetrics.h"

#include "game/core/data/Guids.h"
#include "game/match/modes/GameModeBase.h"

using GameModeState = GameModeBase::GameModeState;

namespace
{

Guids::Guid g_MatchId{};
Guids::Guid g_RoundId{};

} // namespace

std::string GameModeMetrics::MatchID()
{
	return Guids::ToText(g_MatchId);
}

std::string GameModeMetrics::RoundID()
{
	return Guids::ToText(g_RoundId);
}

void GameModeMetrics::UpdateMetrics(const GameModeBase& inMode)
{
	if (inMode.GameState() == GameModeState::RoundOne)
	{
		g_MatchId = Guids::Draw();
	}
	if (inMode.IsRound())
	{
		g_RoundId = Guids::Draw();
	}
}
