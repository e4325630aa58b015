#include "game/match/modes/GameModeClients.h"

#include "engine/core/SceneObject.h"
#include "engine/net/Connection.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/server/roster/ClientManager.h"
#include "game/stats/feed/DeathHandling.h"

#include <algorithm>

void GameModeClients::AddPlayer(engine::SceneObject& inBody, engine::Connection* inConnection)
{
	CheckBrains();
	const bool isKnown = std::any_of(m_CurrentClients.begin(), m_CurrentClients.end(),
	                                 [&](const PlayerHolder& inHolder) { return inHolder.m_PlayerGO == &inBody; });
	if (isKnown)
	{
		return;
	}
	PlayerHolder& holder = m_CurrentClients.emplace_back();
	holder.m_PlayerGO = inBody;
	holder.m_PlayerStatus = inBody.GetComponent<PlayerStatus>();
	holder.m_DestructionDelegate = [this, &holder, connection = engine::Ref<engine::Connection>(inConnection)](
	                                   float, DamageType, const HitInfo* inHit) {
		m_OnPlayerDiedCallback(*holder.m_PlayerGO, inHit, connection.Get(), holder.m_AttackersBrains);
	};
	holder.m_DamageReceivedDelegate = [&holder](float inDamage, float, float inRemainingHP, DamageType,
	                                            const HitInfo* inHit, bool) {
		// Hits on dead or protected bodies do no damage, so their attackers get no share in the player's next death.
		if (inDamage > 0.0f && !holder.m_PlayerStatus->IsDeath())
		{
			AddAttacker(inHit, holder.m_AttackersBrains);
			DeathHandling::CountDamage(*holder.m_PlayerGO, inHit, inDamage, inRemainingHP);
		}
	};
	holder.m_PlayerStatus->OnDestruction.Add(holder.m_DestructionDelegate);
	holder.m_PlayerStatus->OnDamageReceived.Add(holder.m_DamageReceivedDelegate);
}

void GameModeClients::AddAttacker(const HitInfo* inHit, Brains& outAttackers)
{
	if (inHit != nullptr && inHit->m_SourceBrain &&
	    std::find(outAttackers.begin(), outAttackers.end(), inHit->m_SourceBrain) == outAttackers.end())
	{
		outAttackers.push_back(inHit->m_SourceBrain);
	}
}

void GameModeClients::CheckBrains()
{
	for (PlayerHolder& holder : m_CurrentClients)
	{
		RemoveInvalidBrains(holder.m_AttackersBrains);
	}
}

void GameModeClients::RemoveInvalidBrains(Brains& outBrains)
{
	std::erase_if(outBrains, [](const engine::Ref<BasicBrain>& inBrain) { return !inBrain || !inBrain->IsValid(); });
}

void GameModeClients::UnregisterDestruction(PlayerHolder& outHolder)
{
	if (outHolder.m_PlayerStatus)
	{
		outHolder.m_PlayerStatus->OnDestruction.Remove(outHolder.m_DestructionDelegate);
		outHolder.m_PlayerStatus->OnDamageReceived.Remove(outHolder.m_DamageReceivedDelegate);
	}
}

void GameModeClients::AddAllPlayers()
{
	for (const ClientHolder* client : ClientManager::Clients())
	{
		if (client->m_PlayerSceneObject)
		{
			AddPlayer(*client->m_PlayerSceneObject, client->m_Connection.Get());
		}
	}
}

void GameModeClients::RemovePlayer(const engine::SceneObject* inBody)
{
	CheckBrains();
	std::erase_if(m_CurrentClients, [&](PlayerHolder& outHolder) {
		const bool isLeaving = !outHolder.m_PlayerGO || outHolder.m_PlayerGO == inBody;
		if (isLeaving)
		{
			UnregisterDestruction(outHolder);
		}
		return isLeaving;
	});
}

void GameModeClients::RemoveAllPlayers()
{
	for (PlayerHolder& holder : m_CurrentClients)
	{
		UnregisterDestruction(holder);
	}
	m_CurrentClients.clear();
}
