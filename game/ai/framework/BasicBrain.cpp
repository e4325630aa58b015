#include "game/ai/framework/BasicBrain.h"

#include "game/net/entities/combat/NetworkingEventSupport.h"
#include "game/server/roster/ClientManager.h"

BasicBrain::BasicBrain(GameDefs::EnemyType inType, std::unique_ptr<BaseMemory> inMemory)
    : Type(inType), m_Memory(std::move(inMemory))
{
}

void BasicBrain::SetLevel(int inLevel)
{
	m_Level = inLevel;
	OnLevelChanged(*this, inLevel);
}

const std::string& BasicBrain::PlayFabID()
{
	// It does not change, and may still be asked for when the player has left.
	if (m_PlayFabID.empty())
	{
		const engine::NetEntity* entity = NetworkingEventSupport::GetNetEntityFromBrain(this);
		if (const ClientHolder* client = entity != nullptr ? ClientManager::GetClient(entity) : nullptr)
		{
			m_PlayFabID = client->m_PlayFabID;
		}
	}
	return m_PlayFabID;
}
