#pragma once

#include "game/core/data/Json.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"

#include <memory>

struct ClientHolder;

// On the server: collects a player's result and statistics of the match for the backend.
class StatsSender final : public Singletons::ComponentSingleton<StatsSender>
{
public:
	// Reports a defeat for a player who has left. The backend records it when the match is over, unless the player has
	// rejoined.
	static engine::Task MarkClientsLoose(engine::Ref<ClientHolder> inClient);

	// Statistics of the whole match, and whether the player has won it and a round on either side. Also for players who
	// have left.
	static ClientIndividualStatsHolder GetStats(const ClientHolder& inClient);
	// Returns the statistics of GetStats with the field names of the player's profile. For players who have left, the
	// match counts as unfinished.
	static Json GetProfileStats(const ClientHolder& inClient, bool inHasLeft);
};
