#include "game/match/GameModeMetrics.h"

#include "game/match/GameModeBase.h"

#include <array>
#include <cstdint>
#include <random>

using GameModeState = GameModeBase::GameModeState;

namespace
{

using Guid = std::array<std::uint8_t, 16>;

Guid g_MatchId{};
Guid g_RoundId{};

// From a source of its own: the match's chance must not depend on who counts it.
Guid DrawGuid()
{
	static std::random_device chance;
	Guid guid;
	for (std::uint8_t& byte : guid)
	{
		byte = static_cast<std::uint8_t>(chance());
	}
	return guid;
}

std::string ToText(const Guid& inGuid)
{
	std::string text;
	for (std::size_t i = 0; i < inGuid.size(); ++i)
	{
		char byte[3];
		std::snprintf(byte, sizeof(byte), "%02x", inGuid[i]);
		text += (i == 4 || i == 6 || i == 8 || i == 10 ? "-" : "") + std::string(byte);
	}
	return text;
}

} // namespace

std::string GameModeMetrics::MatchID()
{
	return ToText(g_MatchId);
}

std::string GameModeMetrics::RoundID()
{
	return ToText(g_RoundId);
}

void GameModeMetrics::UpdateMetrics(const GameModeBase& inMode)
{
	if (inMode.GameState() == GameModeState::RoundOne)
	{
		g_MatchId = DrawGuid();
	}
	if (inMode.IsRound())
	{
		g_RoundId = DrawGuid();
	}
}
