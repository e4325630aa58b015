#include "game/characters/records/BasicBrain.h"

#include "game/characters/records/NetworkingEventSupport.h"
#include "game/match/bots/GameModeAIManager.h"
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

void BasicBrain::SetIsVisible(bool inIsVisible)
{
	m_IsVisible = inIsVisible;
	OnVisibilityNotification(*this);
}

const std::string& BasicBrain::PlayFabID()
{
	// Cached, because it may be needed after the player has left.
	engine::NetEntity* const entity =
	    m_PlayFabID.empty() ? NetworkingEventSupport::GetNetEntityFromBrain(this) : nullptr;
	if (entity != nullptr && ClientManager::Instance() != nullptr)
	{
		if (const ClientHolder* client = ClientManager::GetClient(entity))
		{
			m_PlayFabID = client->m_PlayFabID;
		}
		else if (const GameModeAIManager* bots = GameModeAIManager::Instance())
		{
			const auto* bot = bots->GetAI(entity);
			m_PlayFabID = bot != nullptr ? bot->m_AIID : std::string();
		}
	}
	return m_PlayFabID;
}
