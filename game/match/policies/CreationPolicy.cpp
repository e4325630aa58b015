#include "game/match/policies/CreationPolicy.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/match/modes/GameModeRules.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/server/builds/ClientInventory.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

using MultiplayerDefs::Side;

namespace
{

const WeaponItemDescription* FindDescription(WeaponDefs::WeaponID inWeapon)
{
	const auto& descriptions = ItemFactory::Weapons::GetWeaponItemDescriptions();
	const auto found = descriptions.find(inWeapon);
	return found != descriptions.end() ? found->second.get() : nullptr;
}

WeaponDataHolder ToFirearm(WeaponDefs::WeaponID inWeapon, int inLevel)
{
	const WeaponItemDescription* description = FindDescription(inWeapon);
	const auto level = static_cast<std::int16_t>(inLevel);
	return description != nullptr ? WeaponDataHolder(inWeapon, level, {}, description->m_MagazineCapacity,
	                                                 description->m_MaxAmmoCapacity, description->m_AccuracyMultiplier)
	                              : WeaponDataHolder(inWeapon, level, {}, 0, 0, 0.0f);
}

WeaponDataHolder ToThrowable(WeaponDefs::WeaponID inWeapon, int inLevel)
{
	const WeaponItemDescription* description = FindDescription(inWeapon);
	const auto level = static_cast<std::int16_t>(inLevel);
	return description != nullptr ? WeaponDataHolder(inWeapon, level, {}, description->m_MagazineCapacity,
	                                                 description->m_MaxAmmoCapacity, 1.0f)
	                              : WeaponDataHolder(inWeapon, level, {}, 1, 0, 1.0f);
}

void LogAndDisconnect(const ClientHolder& inClient, const char* inProblem, const char* inKey)
{
	engine::Log::Error(std::string(inProblem) + " - client will be disconnected");
	ClientManager::DisconnectClient(inClient.m_Connection.Get(), NetDisconnectToken(inKey));
}

} // namespace

// --- Match data ---

engine::Task CreationPolicy::CreateAllClientsData()
{
	for (ClientHolder* client : ClientManager::Clients())
	{
		m_CreationQueue.emplace_back(client);
	}
	co_await HandleCreatingData();
}

engine::Task CreationPolicy::CreateClientData(engine::Ref<ClientHolder> inClient)
{
	m_CreationQueue.push_back(std::move(inClient));
	co_await HandleCreatingData();
}

engine::Task CreationPolicy::HandleCreatingData()
{
	if (!m_IsRunning)
	{
		co_await StartCreatingData();
		co_return;
	}
	// The running task also processes the new entries.
	while (m_IsRunning)
	{
		co_await engine::NextFrame();
	}
}

engine::Task CreationPolicy::StartCreatingData()
{
	// Resets the flag even if the task is stopped early.
	struct Running
	{
		explicit Running(CreationPolicy& outPolicy) : Policy(outPolicy) { Policy->m_IsRunning = true; }
		~Running()
		{
			if (Policy)
			{
				Policy->m_IsRunning = false;
			}
		}
		engine::Ref<CreationPolicy> Policy;
	};
	const Running running(*this);
	while (!m_CreationQueue.empty())
	{
		const engine::Ref<ClientHolder> client = m_CreationQueue.front();
		m_CreationQueue.pop_front();
		co_await CreatePlayerData(client);
	}
}

engine::Task CreationPolicy::CreatePlayerData(engine::Ref<ClientHolder> inClient)
{
	if (!inClient)
	{
		engine::Log::Error("Invalid connection - client will be disconnected");
		co_return;
	}
	if (inClient->m_PlayerData == nullptr)
	{
		co_await GetDataForClient(inClient);
	}
	if (!inClient)
	{
		co_return;
	}
	if (inClient->m_PlayerData == nullptr || !inClient->m_PlayerData->IsValid)
	{
		LogAndDisconnect(*inClient, "Invalid PlayerData", "Error_Disconnected_Invalid_Player_Data");
		co_return;
	}
	PlayerDataHolder& data = *inClient->m_PlayerData;
	const Side side = GameModeRules::GetSideForNewPlayer(inClient->m_MatchmakingSide);
	// Rejoining players keep their side.
	if (data.ActualSide == Side::NoSide)
	{
		data.ActualSide = side;
	}
	data.Team = MultiplayerDefs::GetTeam(data.ActualSide);
	// The count belongs to this process, and a dedicated server has none. For its players, the backend checks the limit
	// before it sends them here.
	if (GameDefs::GameMode::IsEasyCasual() &&
	    PfPlayerData::EasyQuickMatchesCount >= PfGameData::GameSettings.EasyQuickMatchesCount)
	{
		LogAndDisconnect(*inClient, "Easy Quick Matches Count exceeded",
		                 "Error_Disconnected_Quickmatch_Count_Exceeded");
	}
}

engine::Task CreationPolicy::GetDataForClient(engine::Ref<ClientHolder> inClient)
{
	const auto data = std::make_shared<PlayerDataHolder>();
	co_await ClientInventory::GetClientData(m_Component, inClient->m_PlayFabID, data);
	if (inClient && data->IsValid)
	{
		inClient->m_PlayerData = data;
	}
}

// --- Entities ---

void CreationPolicy::CreateSynchronizationObject(ClientHolder& outClient)
{
	PlayerDataHolder& data = *outClient.m_PlayerData;
	const ClassBuild& build = *data.ActualBuild();
	const PlayerDefs::PlayerCharacter character = GetCharacter(outClient);
	engine::Log::Warning("Creating: " + std::string(engine::EnumName(character)));
	engine::NetEntity& player = engine::Network::Instantiate(
	    NetTemplates::NetPlayerState,
	    std::make_shared<PlayerToken>(character, data.Team, PrepareWeapons(data), build.ArmorID, build.MaskID,
	                                  build.AbilityType, outClient.m_PlayerName, outClient.m_PlayerIconID, build.Levels,
	                                  build.SkinIDs));
	outClient.m_Player = player;
	player.AssignControl(*outClient.m_Connection);
}

void CreationPolicy::CreateAllSynchronizationObjects()
{
	for (ClientHolder* client : ClientManager::Clients())
	{
		CreateSynchronizationObject(*client);
	}
}

void CreationPolicy::RemoveAllClients()
{
	for (ClientHolder* client : ClientManager::Clients())
	{
		if (client->m_Player)
		{
			engine::Network::Destroy(client->m_Player->Holder());
		}
		client->ClearData();
	}
}

PlayerDefs::PlayerCharacter CreationPolicy::GetCharacter(ClientHolder& outClient)
{
	PlayerDataHolder& data = *outClient.m_PlayerData;
	data.ActualPlayerCharacter =
	    data.ActualSide == Side::SideBlue ? data.PlayerCharacterTeamBlue : data.PlayerCharacterTeamRed;
	return data.ActualPlayerCharacter;
}

std::vector<WeaponDataHolder> CreationPolicy::PrepareWeapons(PlayerDataHolder& outData)
{
	const ClassBuild& build = *outData.ActualBuild();
	outData.m_BigWeapon = ToFirearm(build.PrimaryID, build.PrimaryLevel());
	outData.m_SmallWeapon = ToFirearm(build.SecondaryID, build.SecondaryLevel());
	outData.m_Explosives = ToThrowable(build.ThrowableID, build.ThrowableLevel());
	return {outData.m_BigWeapon, outData.m_SmallWeapon, outData.m_SpecialWeapon, outData.m_Explosives};
}
