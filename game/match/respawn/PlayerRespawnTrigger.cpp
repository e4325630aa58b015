#include "game/match/respawn/PlayerRespawnTrigger.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/respawn/PlayerRespawnPointManager.h"

namespace
{

const engine::Registration<PlayerRespawnTrigger> PLAYER_RESPAWN_TRIGGER_REGISTRATION("PlayerRespawnTrigger");

} // namespace

void PlayerRespawnTrigger::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_PrimaryRespawner", &PlayerRespawnTrigger::m_PrimaryRespawner);
	outType.Field("m_Cost", &PlayerRespawnTrigger::m_Cost);
	outType.Field("m_Respawners", &PlayerRespawnTrigger::m_Respawners);
}

void PlayerRespawnTrigger::HandleCreated()
{
	if (m_Respawners.empty())
	{
		engine::Log::Error("Invalid Respawner! " + Holder().Name());
	}
}

void PlayerRespawnTrigger::HandleStarted()
{
	if (m_PrimaryRespawner && NetworkingUtilities::HasAuthority())
	{
		ActivateRespawner();
	}
}

void PlayerRespawnTrigger::HandleTriggerEntered(engine::Collider& inOther)
{
	// Disabled components receive trigger events, too.
	if (IsRunning() && inOther.Holder().Layer() == Physics::PlayerTriggerCollider)
	{
		ActivateRespawner();
	}
}

void PlayerRespawnTrigger::ActivateRespawner()
{
	PlayerRespawnPointManager::ActivateRespawner(*this);
	Holder().SetActive(false);
}
