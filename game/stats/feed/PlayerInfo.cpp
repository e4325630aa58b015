#include "game/stats/feed/PlayerInfo.h"

#include "engine/core/EnumNames.h"
#include "engine/net/Connection.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/records/BasicBrain.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/BotHolder.h"
#include "game/server/roster/ClientHolder.h"
#include "game/server/roster/Participant.h"

PlayerInfoBuilder::PlayerInfoBuilder(const ClientHolder* inClient)
{
	if (inClient != nullptr)
	{
		Fill(Participant(*inClient));
	}
}

PlayerInfoBuilder::PlayerInfoBuilder(const BotHolder* inBot)
{
	if (inBot != nullptr)
	{
		Fill(Participant(*inBot));
	}
}

PlayerInfoBuilder::PlayerInfoBuilder(const engine::SceneObject* inBody)
{
	if (inBody != nullptr)
	{
		Fill(Participant::Of(inBody));
	}
}

PlayerInfoBuilder::PlayerInfoBuilder(const HitInfo* inHit)
{
	const BasicBrain* brain = inHit != nullptr ? inHit->m_SourceBrain.Get() : nullptr;
	if (brain != nullptr)
	{
		Fill(Participant::Of(brain));
		m_Info.WeaponID = engine::EnumName(inHit->m_WeaponID);
		m_Info.WeaponLevel = inHit->WeaponLevel;
	}
}

void PlayerInfoBuilder::Fill(const Participant& inParticipant)
{
	m_Initialized = true;
	if (const ClassBuild* build = inParticipant.Build)
	{
		m_Info.CharacterID = inParticipant.Id;
		m_Info.Faction = engine::EnumName(inParticipant.Side);
		m_Info.NetConnection = inParticipant.Client != nullptr ? inParticipant.Client->m_Connection : nullptr;
		m_Info.CharacterLevel = build->CharacterLevel();
		m_Info.WeaponID = engine::EnumName(build->PrimaryID);
		m_Info.WeaponLevel = build->PrimaryLevel();
	}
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
