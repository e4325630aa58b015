#pragma once

#include "engine/core/Component.h"

#include <utility>

struct ClientGameRoundStatsHolder;
struct ClientIndividualStatsHolder;
struct PersonalMessageHolder;
struct SystemMessageHolder;

// Writes into a client's log what its player sees of the match: who kills whom, how the sides stand, how each round and
// the match end. Two clients that were there all the time write the same.
class ClientMatchLog final : public engine::Component
{
public:
	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	void HandleKill(const SystemMessageHolder& inMessage);
	void HandleOwnDeath(const PersonalMessageHolder& inMessage);
	void HandleScores();
	void HandleRound(const std::vector<ClientGameRoundStatsHolder>& inTeams,
	                 const ClientIndividualStatsHolder& inPlayer, float inRoundTime);
	void HandleReward(bool inIsWon, int inSafeId, int inRankPoints);

	std::pair<int, int> m_LastScores; // of the heisters and of the police
};
