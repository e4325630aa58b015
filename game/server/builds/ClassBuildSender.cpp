#include "game/server/builds/ClassBuildSender.h"

#include "engine/net/Connection.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/host/NetGameStateEventListener.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <algorithm>

using MultiplayerDefs::Side;

namespace
{

constexpr int REMOVED = -1;

std::vector<const ClientHolder*> ClientsOf(Side inSide, const ClientHolder* inExcept = nullptr)
{
	std::vector<const ClientHolder*> found;
	for (const ClientHolder* client : ClientManager::Clients())
	{
		if (client != inExcept && client->m_PlayerData != nullptr && client->m_PlayerData->ActualSide == inSide)
		{
			found.push_back(client);
		}
	}
	return found;
}

void SendBuildOf(const ClientHolder& inClient, bool inIsReady, int inBuildIndex, const ClientHolder& inTo,
                 int inPlayerIndex = 0)
{
	NetGameStateEventListener::SendChosenBuildEvent(
	    inPlayerIndex, inClient.m_PlayFabID, inClient.m_PlayerName, inClient.m_PlayerIconID, inIsReady,
	    inClient.m_PlayerData->ClassBuilds.at(static_cast<std::size_t>(inBuildIndex)), *inTo.m_Connection);
}

void SendBuildOf(const BotHolder& inBot, int inPlayerIndex, bool inIsReady, const ClientHolder& inTo)
{
	NetGameStateEventListener::SendChosenBuildEvent(inPlayerIndex, inBot.m_AIID, inBot.m_Name, inBot.Portrait(),
	                                                inIsReady, inBot.m_ClassBuild, *inTo.m_Connection);
}

} // namespace

void ClassBuildSender::SendBuilds(const ClientList& inConfirmed, ClientHolder& inClient)
{
	const PlayerDataHolder& data = *inClient.m_PlayerData;
	NetGameStateEventListener::SendTeamAssignedEvent(data.Team, *inClient.m_Connection);
	const int first = data.ActualSide == Side::SideBlue ? GameModeBase::NumberOfLoadouts : 0;
	std::vector<PlayerDefs::PlayerCharacter> characters;
	for (int i = first; i < first + GameModeBase::NumberOfLoadouts; ++i)
	{
		characters.push_back(data.ClassBuilds.at(static_cast<std::size_t>(i)).PlayerCharacter);
	}
	NetGameStateEventListener::SendShowSelectionEvent(data.ActualSide, characters, *inClient.m_Connection);
	SendAllChosenBuildsOfOthersToClient(inClient, first, inConfirmed);
	SendClientsOneChosenBuildToOthers(inClient, false, first);
}

void ClassBuildSender::SendAllChosenBuildsOfOthersToClient(const ClientHolder& inClient, int inFirstOfSide,
                                                           const ClientList& inConfirmed)
{
	for (const ClientHolder* other : ClientsOf(inClient.m_PlayerData->ActualSide, &inClient))
	{
		const bool isReady = std::find(inConfirmed.begin(), inConfirmed.end(), other) != inConfirmed.end();
		SendBuildOf(*other, isReady, isReady ? other->m_PlayerData->ActualBuildIndex : inFirstOfSide, inClient);
	}
	SendAIBuilds(inClient);
}

void ClassBuildSender::SendClientsOneChosenBuildToOthers(const ClientHolder& inClient, bool inIsReady, int inBuildIndex)
{
	for (const ClientHolder* other : ClientsOf(inClient.m_PlayerData->ActualSide, &inClient))
	{
		SendBuildOf(inClient, inIsReady, inBuildIndex, *other);
	}
}

void ClassBuildSender::SendRemoveBuildToOthers(const ClientHolder& inClient)
{
	if (inClient.m_PlayerData == nullptr)
	{
		return;
	}
	for (const ClientHolder* other : ClientsOf(inClient.m_PlayerData->ActualSide, &inClient))
	{
		SendBuildOf(inClient, false, inClient.m_PlayerData->ActualBuildIndex, *other, REMOVED);
	}
}

void ClassBuildSender::SendAIBuilds(const ClientHolder& inClient)
{
	const GameModeAIManager* manager = GameModeAIManager::Instance();
	if (manager == nullptr || inClient.m_PlayerData == nullptr)
	{
		return;
	}
	for (const BotHolder* bot : manager->GetAllAIs())
	{
		if (bot && bot->m_Side == inClient.m_PlayerData->ActualSide && !bot->m_AIID.empty() && !bot->m_BuildRemoved)
		{
			SendBuildOf(*bot, 0, bot->m_Ready, inClient);
		}
	}
}

void ClassBuildSender::SendAIChosenBuildToOthers(const BotHolder& inBot)
{
	for (const ClientHolder* client : ClientsOf(inBot.m_Side))
	{
		SendBuildOf(inBot, 0, inBot.m_Ready, *client);
	}
}

void ClassBuildSender::SendAIRemoveBuildToOthers(const BotHolder& inBot)
{
	for (const ClientHolder* client : ClientsOf(inBot.m_Side))
	{
		SendBuildOf(inBot, REMOVED, false, *client);
	}
}
