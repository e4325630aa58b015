#include "game/stats/feed/PlayerInfo.h"

#include "engine/core/EnumNames.h"
#include "engine/net/Connection.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/records/BasicBrain.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

PlayerInfoBuilder::PlayerInfoBuilder(const ClientHolder* inClient)
{
	if (inClient != nullptr)
	{
		Fill(*inClient);
		m_Initialized = true;
	}
}

PlayerInfoBuilder::PlayerInfoBuilder(const BotHolder* inBot)
{
	if (inBot != nullptr)
	{
		Fill(*inBot);
		m_Initialized = true;
	}
}

PlayerInfoBuilder::PlayerInfoBuilder(const engine::SceneObject* inBody)
{
	if (inBody == nullptr)
	{
		return;
	}
	if (const ClientHolder* client = ClientManager::GetClient(inBody))
	{
		Fill(*client);
	}
	else if (const BotHolder* bot = GameModeAIManager::GetBot(inBody))
	{
		Fill(*bot);
	}
	m_Initialized = true;
}

PlayerInfoBuilder::PlayerInfoBuilder(const HitInfo* inHit)
{
	BasicBrain* brain = inHit != nullptr ? inHit->m_SourceBrain.Get() : nullptr;
	if (brain == nullptr)
	{
		return;
	}
	if (const ClientHolder* client = ClientManager::GetClient(brain->PlayFabID()))
	{
		Fill(*client);
	}
	else if (const BotHolder* bot = GameModeAIManager::GetBot(brain->Memory().RootTransform.Get()))
	{
		Fill(*bot);
	}
	m_Info.WeaponID = engine::EnumName(inHit->m_WeaponID);
	m_Info.WeaponLevel = inHit->WeaponLevel;
	m_Initialized = true;
}

void PlayerInfoBuilder::Fill(const ClientHolder& inClient)
{
	const ClassBuild* build = inClient.m_PlayerData != nullptr ? inClient.m_PlayerData->ActualBuild() : nullptr;
	if (build == nullptr)
	{
		return;
	}
	m_Info.CharacterID = inClient.m_PlayFabID;
	m_Info.Faction = engine::EnumName(inClient.m_PlayerData->ActualSide);
	m_Info.NetConnection = inClient.m_Connection;
	FillBuild(*build);
}

void PlayerInfoBuilder::Fill(const BotHolder& inBot)
{
	m_Info.CharacterID = inBot.m_AIID;
	m_Info.Faction = engine::EnumName(inBot.m_Side);
	FillBuild(inBot.m_ClassBuild);
}

void PlayerInfoBuilder::FillBuild(const ClassBuild& inBuild)
{
	m_Info.CharacterLevel = inBuild.CharacterLevel();
	m_Info.WeaponID = engine::EnumName(inBuild.PrimaryID);
	m_Info.WeaponLevel = inBuild.PrimaryLevel();
}

bool PlayerInfoBuilder::IsValid() const
{
	return m_Initialized && !m_Info.CharacterID.empty() && m_Info.CharacterLevel >= 1 &&
	       m_Info.CharacterLevel <= LevelStats::MAX_LVL && !m_Info.Faction.empty() && !m_Info.WeaponID.empty();
}

std::optional<PlayerInfo> PlayerInfoBuilder::Build() const
{
	return IsValid() ? std::optional(m_Info) : std::nullopt;
}
