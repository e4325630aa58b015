#pragma once

#include "game/core/ComponentSingleton.h"

#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}
namespace ScoreDefs
{
enum class EventType;
}

// The server's book of the match. A match may be without one.
class MatchStatsHolder : public Singletons::ComponentSingleton<MatchStatsHolder>
{
public:
	// Ids are those of players at the backend, or of bots.
	using PlayerIds = std::vector<std::string>;

	virtual void StartNewRound() {}
	// Nothing for those who have no statistics.
	virtual void UpdatePlayerCounters(const std::string& inPlayFabId, ScoreDefs::EventType inEvent) = 0;

	// Police have jammed a drill, heisters have started one.
	virtual void UpdateStatisticsSafeInteraction(const PlayerIds& /*inPlayers*/) {}
	// The side has opened a safe, or saved one.
	virtual void UpdateStatisticsSafes(MultiplayerDefs::Side /*inSide*/) {}
	virtual void UpdateScoreSafes(MultiplayerDefs::Side /*inSide*/, int /*inPoints*/, int /*inDrillIndex*/) {}
	virtual void UpdateStatisticsSafesIndividual(MultiplayerDefs::Side /*inSide*/, const PlayerIds& /*inPlayers*/) {}

	virtual void SendStatisticToClients(float /*inRoundTime*/) {}
};
