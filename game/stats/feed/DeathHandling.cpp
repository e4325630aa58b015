#include "game/stats/feed/DeathHandling.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/net/Connection.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/MatchLog.h"
#include "game/match/policies/RevivePolicy.h"
#include "game/match/policies/ScorePolicy.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/Participant.h"
#include "game/stats/analytics/ServerMetrics.h"
#include "game/stats/feed/MessageManager.h"
#include "game/stats/feed/PlayerInfo.h"
#include "game/stats/records/MatchStatsHolder.h"

#include <algorithm>

using engine::Log;
using MultiplayerDefs::Side;
using ScoreDefs::EventType;

namespace
{

// If the attacker has left the match, clears the attacker and the weapon, as for a fall into the water.
HitInfo ClearUnknownAttacker(HitInfo inHit)
{
	if (!Participant::Of(inHit.m_SourceBrain.Get()).IsKnown())
	{
		inHit.m_SourceBrain = nullptr;
		inHit.m_WeaponID = WeaponDefs::WeaponID::Error;
		inHit.WeaponLevel = 0;
	}
	return inHit;
}

Participant KillerOf(const HitInfo& inHit, const Participant& inDead)
{
	if (!inHit.m_SourceBrain)
	{
		return inDead; // counts as a suicide
	}
	Participant killer = Participant::Of(inHit.m_SourceBrain.Get());
	if (!inHit.m_Source)
	{
		// The feed names no killer, but the killer still gets a message.
		killer.Name = "?? null brain";
		killer.Side = Side::NoSide;
		killer.IconId = 0;
	}
	return killer;
}

// --- The kill feed ---

PersonalMessageHolder MakePersonalMessage(const Participant& inOther, bool inIsVictim, const HitInfo& inHit,
                                          float inSecondsOfRespawn)
{
	return {inOther.Name,      inIsVictim,     inOther.Side,      inHit.m_WeaponID,
	        inHit.WeaponLevel, inOther.IconId, inSecondsOfRespawn};
}

void SendMessageToDead(const ClientHolder& inDead, const Participant& inKiller, const HitInfo& inHit,
                       float inSecondsOfRespawn)
{
	PersonalMessageHolder message = MakePersonalMessage(inKiller, false, inHit, inSecondsOfRespawn);
	if (inKiller.Client == &inDead)
	{
		message.Name = MessageManager::YOURSELF;
		message.IsNameVictim = true;
	}
	MessageManager::SendNetMessage(inDead.m_Connection.Get(), message);
}

void ShowKillMessage(const Participant& inDead, const HitInfo* inHit, const engine::Connection* inVictim)
{
	if (inHit == nullptr)
	{
		Log::Warning("ShowKillMessage inHitInfo == null");
		return;
	}
	const HitInfo hit = ClearUnknownAttacker(*inHit);
	const Participant killer = KillerOf(hit, inDead);
	const float secondsOfRespawn = RevivePolicy::SecondsOfRespawn(inDead.Side);
	const SystemMessageHolder line = {MessageType::System, killer.Name, killer.Side,
	                                  inDead.Name,         inDead.Side, hit.m_WeaponID};
	for (const ClientHolder* client : ClientManager::Clients())
	{
		engine::Connection* connection = client->m_Connection.Get();
		if (inVictim != nullptr && connection == inVictim)
		{
			SendMessageToDead(*client, killer, hit, secondsOfRespawn);
			continue;
		}
		if (client == killer.Client)
		{
			MessageManager::SendNetMessage(connection, MakePersonalMessage(inDead, true, hit, secondsOfRespawn));
		}
		MessageManager::SendNetMessage(connection, line);
	}
}

// --- The statistics ---

void Count(const Participant& inPlayer, EventType inEvent)
{
	MatchStatsHolder::Instance()->UpdatePlayerCounters(inPlayer.Id, inEvent);
	MatchStatsHolder::Instance()->UpdateTeamCounters(inPlayer.Id, inEvent);
}

Participant AttackerOf(const engine::Ref<BasicBrain>& inBrain)
{
	Participant attacker = Participant::Of(inBrain.Get());
	if (attacker.Id.empty())
	{
		const bool hasEntity = NetworkingEventSupport::GetNetEntityFromBrain(inBrain.Get()) != nullptr;
		Log::Error((hasEntity ? "No attacker_net_entity in the list! " : "Invalid attacker_net_entity: ") +
		           inBrain->GetID().ToString());
	}
	return attacker;
}

bool AreEnemies(Side inVictim, Side inAttacker)
{
	return inAttacker != Side::NoSide && inVictim == MultiplayerDefs::GetOppositeSide(inAttacker);
}

void OnPlayerKill(const HitInfo& inHit, Side inVictimSide, const DeathHandling::Brains& inAttackers)
{
	const engine::Ref<BasicBrain>& killerBrain = inHit.m_SourceBrain;
	const Participant killer = AttackerOf(killerBrain);
	if (AreEnemies(inVictimSide, killer.Side))
	{
		Count(killer, EventType::Kill);
	}
	else
	{
		MatchStatsHolder::Instance()->UpdatePlayerCounters(killer.Id, EventType::KillFriendly);
	}
	for (const engine::Ref<BasicBrain>& brain : inAttackers)
	{
		if (!brain || !brain->IsValid() || brain == killerBrain)
		{
			continue;
		}
		const Participant helper = AttackerOf(brain);
		if (AreEnemies(inVictimSide, helper.Side))
		{
			Count(helper, EventType::AssistedKill);
		}
	}
}

} // namespace

void DeathHandling::ShowPlayerKillMessage(engine::SceneObject& inBody, const HitInfo* inHit,
                                          engine::Connection* inVictim)
{
	// An error here must not stop the statistics.
	try
	{
		ShowKillMessage(Participant::Of(&inBody), inHit, inVictim);
	}
	catch (const std::exception& error)
	{
		Log::Exception("ShowPlayerKillMessage", error);
	}
}

void DeathHandling::ShowAIKillMessage(engine::SceneObject& inBody, const HitInfo* inHit)
{
	ShowPlayerKillMessage(inBody, inHit, nullptr);
}

void DeathHandling::RecordDeath(engine::SceneObject& inDead, const HitInfo* inHit, Brains& outAttackers)
{
	MatchLog::LogDeath(inDead, inHit);
	ScorePolicy::UpdateStats(inDead, inHit, outAttackers);
	ServerMetrics::OnKill(PlayerInfoBuilder(inHit).Build(), PlayerInfoBuilder(&inDead).Build());
	outAttackers.clear();
}

void DeathHandling::UpdateStats(engine::SceneObject& inDead, const HitInfo* inHit, const Brains& inAttackers)
{
	const Participant dead = Participant::Of(&inDead);
	MatchStatsHolder::OnPlayerDeath(dead.Id);
	if (inHit != nullptr && inHit->m_SourceBrain && MatchStatsHolder::Instance() != nullptr)
	{
		OnPlayerKill(*inHit, dead.Side, inAttackers);
	}
}

void DeathHandling::CountDamage(engine::SceneObject& inVictim, const HitInfo* inHit, float inDamage,
                                float inRemainingHP)
{
	if (inHit == nullptr || !inHit->m_SourceBrain || MatchStatsHolder::Instance() == nullptr)
	{
		return;
	}
	const Participant attacker = Participant::Of(inHit->m_SourceBrain.Get());
	if (AreEnemies(Participant::Of(&inVictim).Side, attacker.Side))
	{
		// Without overkill: no more than the health that the victim had left.
		MatchStatsHolder::Instance()->AddDamageDone(attacker.Id,
		                                            std::max(inDamage + std::min(inRemainingHP, 0.0f), 0.0f));
	}
}
