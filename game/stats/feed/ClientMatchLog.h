#pragma once

#include "engine/core/Component.h"

#include <utility>

struct ClientGameRoundStatsHolder;
struct ClientIndividualStatsHolder;
struct PersonalMessageHolder;
struct SystemMessageHolder;

// Logs what a client's player sees of the match: kills, scores, and the results of each round and of the match. Clients
// that were connected all the time log the same.
class ClientMatchLog final : public engine::Component
{
public:
	void HandleStarted() override;

private:
	void HandleKill(const SystemMessageHolder& inMessage);
	void HandleOwnDeath(const PersonalMessageHolder& inMessage);
	void HandleScores();
	void HandleRound(const std::vector<ClientGameRoundStatsHolder>& inTeams,
	                 const ClientIndividualStatsHolder& inPlayer, float inRoundTime);
	void HandleReward(bool inIsWon, int inSafeId, int inRankPoints);

	std::pair<int, int> m_LastScores; // of the heisters and of the police
};
