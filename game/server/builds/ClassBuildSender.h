#pragma once

#include "engine/core/Trackable.h"

#include <vector>

struct BotHolder;
struct ClientHolder;

// On the server: who hears which characters the others of his side play.
class ClassBuildSender
{
public:
	using ClientList = std::vector<engine::Ref<ClientHolder>>;

	// Opens the choice for one client: team, four characters, what the others play.
	static void SendBuilds(const ClientList& inConfirmed, ClientHolder& inClient);
	// Those who have not confirmed yet are shown with their first build of the side.
	static void SendAllChosenBuildsOfOthersToClient(const ClientHolder& inClient, int inFirstOfSide,
	                                                const ClientList& inConfirmed);
	static void SendClientsOneChosenBuildToOthers(const ClientHolder& inClient, bool inIsReady, int inBuildIndex);

	// He has left while they choose.
	static void SendRemoveBuildToOthers(const ClientHolder& inClient);

	static void SendAIBuilds(const ClientHolder& inClient);
	static void SendAIChosenBuildToOthers(const BotHolder& inBot);
	static void SendAIRemoveBuildToOthers(const BotHolder& inBot);
};
