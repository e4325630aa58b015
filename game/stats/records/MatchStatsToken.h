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

// What one client is told at the end of a round.
struct MatchStatsToken final : engine::ProtocolToken
{
	using AchievementType = MostValuablePlayerToken::Player::AchievementType;

	MatchStatsToken() = default;
	// Works out who is ahead.
	MatchStatsToken(float inRoundTime, std::vector<ClientGameRoundStatsHolder> inTeams,
	                ClientIndividualStatsHolder inPlayer, MultiplayerDefs::Side inPlayerSide);

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	// Its builds, its length and its outcome do not travel.
	ClientIndividualStatsHolder IndividualStats;
	float RoundTime = 0.0f;
	std::vector<ClientGameRoundStatsHolder> GameStats; // Team1's first
	bool m_RoundWinner = false;                        // the client's team is ahead
	std::vector<AchievementType> m_AchievementList;    // of the best player, when the teams are level
};
