#include "game/match/policies/CharacterPolicies.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/CreationPolicy.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <stdexcept>

using MultiplayerDefs::Side;

namespace
{

// Returns the first unlocked build of the side's four, starting at inIndex and wrapping around. If all are locked,
// returns the first of them.
int FindUnlocked(const PlayerDataHolder& inData, int inFirstOfSide, int inIndex)
{
	for (int i = 0; i < GameModeBase::NumberOfLoadouts; ++i)
	{
		const int index = inFirstOfSide + (inIndex + i) % GameModeBase::NumberOfLoadouts;
		if (!inData.ClassBuilds.at(static_cast<std::size_t>(index)).IsLocked)
		{
			return index;
		}
	}
	return inFirstOfSide;
}

} // namespace

void CharacterSelectionPolicy::AssignCharactersToPlayer(Side inSide, int inIndex, ClientHolder* outClient)
{
	if (outClient == nullptr || outClient->m_PlayerData == nullptr || inIndex < 0 ||
	    inIndex >= GameModeBase::NumberOfLoadouts)
	{
		throw std::invalid_argument("Invalid Client! ");
	}
	PlayerDataHolder& data = *outClient->m_PlayerData;
	const int index = FindUnlocked(data, inSide == Side::SideBlue ? GameModeBase::NumberOfLoadouts : 0, inIndex);
	(inSide == Side::SideBlue ? data.PlayerCharacterTeamBlue : data.PlayerCharacterTeamRed) =
	    data.ClassBuilds[static_cast<std::size_t>(index)].PlayerCharacter;
	// Repeated requests for the same build must not flood the log.
	if (std::exchange(data.ActualBuildIndex, index) != index)
	{
		engine::Log::Information("AssignCharactersToPlayer: " + std::to_string(engine::Time::Now()) +
		                         "Actual Side: " + std::string(engine::EnumName(inSide)));
	}
}

void CharacterSwitchPolicy::SwicthCharacters()
{
	if (const ClientManager* roster = ClientManager::Instance())
	{
		for (const ClientHolder* client : roster->GetAllClients())
		{
			SwitchSide(client->m_PlayerData.get());
		}
		for (const ClientHolder* client : roster->GetAllDisconnectedClients())
		{
			SwitchSide(client->m_PlayerData.get());
		}
		SwitchDisconnected();
	}
}

void CharacterSwitchPolicy::SwitchSide(PlayerDataHolder* outData)
{
	if (outData == nullptr)
	{
		return;
	}
	outData->ActualSide = MultiplayerDefs::GetOppositeSide(outData->ActualSide);
	outData->ActualPlayerCharacter = PlayerDefs::PlayerCharacter::Unknown;
	engine::Log::Information("Switch Side: " + std::to_string(engine::Time::Now()) +
	                         "  Actual Side: " + std::string(engine::EnumName(outData->ActualSide)));
}

void CharacterSwitchPolicy::SwitchDisconnected()
{
	for (ClientHolder* client : ClientManager::Instance()->GetAllDisconnectedClients())
	{
		CharacterSelectionPolicy::AssignCharactersToPlayer(client->m_PlayerData->ActualSide, 0, client);
		CreationPolicy::GetCharacter(*client);
		CreationPolicy::PrepareWeapons(*client->m_PlayerData);
	}
}
