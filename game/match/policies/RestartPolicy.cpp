#include "game/match/policies/RestartPolicy.h"

#include "engine/core/Scene.h"
#include "engine/net/NetEntity.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/GlassStatus.h"
#include "game/match/heist/Van.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/respawn/PlayerRespawnPointManager.h"
#include "game/match/respawn/PlayerRespawnTrigger.h"

RestartPolicy::RestartPolicy(engine::Component& outOwner, const std::vector<engine::Ref<Drill>>& inSafesPolicyDrills)
    : GameModePolicy(outOwner), m_SafesPolicyDrills(inSafesPolicyDrills),
      m_GameMode(dynamic_cast<GameModeBase*>(&outOwner))
{
	for (GlassStatus* glass : engine::FindComponents<GlassStatus>(true))
	{
		m_Glasses.emplace_back(glass);
	}
	for (Van* van : engine::FindComponents<Van>(true))
	{
		m_Vans.emplace_back(van);
	}
}

void RestartPolicy::Restart()
{
	for (const engine::Ref<GlassStatus>& glass : m_Glasses)
	{
		if (glass)
		{
			glass->SetStatus(GlassState::Original, false);
		}
	}
	for (const engine::Ref<Van>& van : m_Vans)
	{
		if (van)
		{
			van->Reset();
		}
	}
	for (const engine::Ref<Drill>& drill : m_SafesPolicyDrills)
	{
		if (drill)
		{
			drill->SetState(Drill::DrillState::Initialize);
		}
	}
	if (m_GameMode && m_GameMode->FirstRespawners() != nullptr)
	{
		PlayerRespawnPointManager::ActivateRespawner(*m_GameMode->FirstRespawners());
	}
}

void RestartPolicy::RestartClient()
{
	for (const engine::Ref<GlassStatus>& glass : m_Glasses)
	{
		// The other panes receive their state from the server.
		const engine::SceneObject* parent = glass ? glass->Holder().Parent() : nullptr;
		if (glass && (parent == nullptr || parent->GetComponent<engine::NetEntity>() == nullptr))
		{
			glass->SetStatus(GlassState::Original, false);
		}
	}
}
