#pragma once

#include "game/core/data/Json.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"

#include <memory>

struct ClientHolder;

// Tells the backend, on the server, how the match has ended for a player and what he did in it.
class StatsSender final : public Singletons::ComponentSingleton<StatsSender>
{
public:
	// Once a player: the first report of a match stands.
	static engine::Task MarkClientsLoose(engine::Ref<ClientHolder> inClient);

	// For the whole match, with the flags of whether he has won it, and a round on either side. Also for one who has
	// left.
	static ClientIndividualStatsHolder GetStats(const ClientHolder& inClient);
	// The same by the names that the profile has for it. A leaver has not finished his match.
	static Json GetProfileStats(const ClientHolder& inClient, bool inHasLeft);
};
