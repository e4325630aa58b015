#pragma once

#include "game/core/ComponentSingleton.h"

#include <string>

namespace ScoreDefs
{
enum class EventType;
}

// The server's book of the match. A match may be without one.
class MatchStatsHolder : public Singletons::ComponentSingleton<MatchStatsHolder>
{
public:
	// Nothing for those who have no statistics.
	virtual void UpdatePlayerCounters(const std::string& inPlayFabId, ScoreDefs::EventType inEvent) = 0;
};
