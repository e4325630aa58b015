#include "game/match/modes/CharacterSelection.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/CharacterPolicies.h"
#include "game/server/builds/ClassBuildSender.h"
#include "game/server/host/NetGameStateEventListener.h"
#include "game/server/roster/ClientHolder.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <algorithm>

// --- The lists ---

bool CharacterSelection::Contains(const ClientList& inClients, const ClientHolder& inClient)
{
	return std::find(inClients.begin(), inClients.end(), &inClient) != inClients.end();
}

// Returns whether the client is new in the list.
bool CharacterSelection::AddOnce(ClientList& outClients, ClientHolder& inClient)
{
	const bool isNew = !Contains(outClients, inClient);
	if (isNew)
	{
		outClients.emplace_back(inClient);
	}
	return isNew;
}

void CharacterSelection::Remove(ClientList& outClients, const ClientHolder& inClient)
{
	std::erase_if(outClients,
	              [&](const engine::Ref<ClientHolder>& inEntry) { return !inEntry || inEntry == &inClient; });
}

bool CharacterSelection::AddReady(ClientHolder& inClient)
{
	return AddOnce(m_ReadyClients, inClient);
}

bool CharacterSelection::IsReady(const ClientHolder& inClient) const
{
	return Contains(m_ReadyClients, inClient);
}

void CharacterSelection::Remove(const ClientHolder& inClient)
{
	if (IsRunning())
	{
		// The stand-in bot takes over the player's card.
		ClassBuildSender::SendRemoveBuildToOthers(inClient);
	}
	Remove(m_ReadyClients, inClient);
	Remove(m_SelectingClients, inClient);
	Remove(m_ConfirmedClients, inClient);
}

// --- The selection ---

void CharacterSelection::Begin(ClientHolder& outClient)
{
	AddOnce(m_SelectingClients, outClient);
	outClient.m_Choices = 0;
	ClassBuildSender::SendBuilds(m_ConfirmedClients, outClient);
}

void CharacterSelection::End(ClientHolder& outClient)
{
	if (!Contains(m_ConfirmedClients, outClient))
	{
		Choose(0, outClient);
	}
	Remove(m_SelectingClients, outClient);
}

void CharacterSelection::Request(int inCharacterIndex, ClientHolder& outClient)
{
	// Too early or too late: the character in play doesn't change.
	if (Contains(m_SelectingClients, outClient))
	{
		Choose(inCharacterIndex, outClient);
	}
}

void CharacterSelection::Choose(int inCharacterIndex, ClientHolder& outClient)
{
	// Limit for each selection, because every change is sent to the player's whole side.
	constexpr int MAX_CHOICES = 40;
	const int before = outClient.m_PlayerData->ActualBuildIndex;
	if (outClient.m_Choices == MAX_CHOICES)
	{
		return;
	}
	CharacterSelectionPolicy::AssignCharactersToPlayer(outClient.m_PlayerData->ActualSide, inCharacterIndex,
	                                                   &outClient);
	if (Contains(m_ConfirmedClients, outClient) && outClient.m_PlayerData->ActualBuildIndex == before)
	{
		return;
	}
	++outClient.m_Choices;
	LogStep("OnCHSRequestReceived Start", outClient.m_Connection.Get());
	AddOnce(m_ConfirmedClients, outClient);
	NetGameStateEventListener::SendConfirmationEvent(true, *outClient.m_Connection);
	ClassBuildSender::SendClientsOneChosenBuildToOthers(outClient, true, outClient.m_PlayerData->ActualBuildIndex);
}

void CharacterSelection::Restore(ClientHolder& outClient)
{
	const PlayerDataHolder& data = *outClient.m_PlayerData;
	CharacterSelectionPolicy::AssignCharactersToPlayer(
	    data.ActualSide, data.ActualBuildIndex % GameModeBase::NumberOfLoadouts, &outClient);
	AddOnce(m_ConfirmedClients, outClient);
	if (IsRunning())
	{
		ClassBuildSender::SendClientsOneChosenBuildToOthers(outClient, true, data.ActualBuildIndex);
	}
}

void CharacterSelection::LogStep(const char* inStep, const engine::Connection* inConnection)
{
	engine::Log::Warning("------------------------- " + std::string(inStep) + ": " +
	                     (inConnection != nullptr ? std::to_string(inConnection->Id()) : "none") + " [" +
	                     std::to_string(engine::Time::Now()) + "] ");
}
