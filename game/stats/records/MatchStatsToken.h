#pragma once

#include "engine/net/ProtocolToken.h"
#include "game/stats/records/ClientGameRoundStatsHolder.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"
#include "game/stats/results/MostValuablePlayerToken.h"

#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}

// The server's message to one client at the end of a round.
struct MatchStatsToken final : engine::ProtocolToken
{
	using AchievementType = MostValuablePlayerToken::Player::AchievementType;

	MatchStatsToken() = default;
	// Determines which team is ahead.
	MatchStatsToken(float inRoundTime, std::vector<ClientGameRoundStatsHolder> inTeams,
	                ClientIndividualStatsHolder inPlayer, MultiplayerDefs::Side inPlayerSide);

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	// The builds, the duration and the outcome in it are not serialized.
	ClientIndividualStatsHolder IndividualStats;
	float RoundTime = 0.0f;
	std::vector<ClientGameRoundStatsHolder> GameStats; // Team1 first
	bool m_RoundWinner = false;                        // the client's team is ahead
	std::vector<AchievementType> m_AchievementList;    // the best player's, if the score is tied
};
