#include "game/match/modes/GameModeClients.h"

#include "engine/core/SceneObject.h"
#include "engine/net/Connection.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/server/roster/ClientManager.h"

#include <algorithm>

void GameModeClients::AddPlayer(engine::SceneObject& inBody, engine::Connection* inConnection)
{
	const bool isKnown = std::any_of(m_CurrentClients.begin(), m_CurrentClients.end(),
	                                 [&](const PlayerHolder& inHolder) { return inHolder.m_PlayerGO == &inBody; });
	if (isKnown)
	{
		return;
	}
	PlayerHolder& holder = m_CurrentClients.emplace_back(inBody);
	holder.Watch(*inBody.GetComponent<PlayerStatus>(),
	             [this, &holder, connection = engine::Ref<engine::Connection>(inConnection)](const HitInfo* inHit) {
		             m_OnPlayerDiedCallback(*holder.m_PlayerGO, inHit, connection.Get(), holder.m_AttackersBrains);
	             });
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
	std::erase_if(m_CurrentClients,
	              [&](const PlayerHolder& inHolder) { return !inHolder.m_PlayerGO || inHolder.m_PlayerGO == inBody; });
}
