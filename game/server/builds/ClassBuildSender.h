#pragma once

#include "engine/core/Trackable.h"

#include <vector>

struct BotHolder;
struct ClientHolder;

// On the server: tells clients which characters their teammates choose.
class ClassBuildSender
{
public:
	using ClientList = std::vector<engine::Ref<ClientHolder>>;

	// Opens the character selection for a client: sends their team, four characters and the teammates' choices.
	static void SendBuilds(const ClientList& inConfirmed, ClientHolder& inClient);
	// Players who have not confirmed yet are shown with their first build of the side.
	static void SendAllChosenBuildsOfOthersToClient(const ClientHolder& inClient, int inFirstOfSide,
	                                                const ClientList& inConfirmed);
	static void SendClientsOneChosenBuildToOthers(const ClientHolder& inClient, bool inIsReady, int inBuildIndex);

	// The player has left during the selection.
	static void SendRemoveBuildToOthers(const ClientHolder& inClient);

	static void SendAIBuilds(const ClientHolder& inClient);
	static void SendAIChosenBuildToOthers(const BotHolder& inBot);
	static void SendAIRemoveBuildToOthers(const BotHolder& inBot);
};
