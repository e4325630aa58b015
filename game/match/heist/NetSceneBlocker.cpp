#include "game/match/heist/NetSceneBlocker.h"

#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"
#include "game/match/heist/SceneBlockersManager.h"
#include "game/match/heist/SetAllActive.h"
#include "game/net/schema/WorldStates.h"
#include "game/server/roster/ClientManager.h"

namespace
{

const engine::Registration<NetSceneBlocker> NET_SCENE_BLOCKER_REGISTRATION("NetSceneBlocker");
const engine::Registration<SceneBlockersManager> SCENE_BLOCKERS_MANAGER_REGISTRATION("SceneBlockersManager");

// Long enough for every client to receive the value.
constexpr double THAWED_AFTER_CHANGE = 5.0;
constexpr double FROZEN_SECONDS = 5.0;
constexpr double THAWED_SECONDS = 1.0;

} // namespace

void NetSceneBlocker::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_StartAreas", &NetSceneBlocker::m_StartAreas);
}

void NetSceneBlocker::HandleCreated()
{
	for (engine::Collider* collider : Holder().GetComponentsInChildren<engine::Collider>())
	{
		m_Blockers.emplace_back(&collider->Holder());
	}
	m_Blockers.insert(m_Blockers.end(), m_StartAreas.begin(), m_StartAreas.end());
}

void NetSceneBlocker::HandleEnabled()
{
	if (NetworkingUtilities::IsServer() && ClientManager::Instance() != nullptr)
	{
		Listen(ClientManager::Instance()->OnClientCreated, &NetSceneBlocker::HandleClientCreated);
	}
}

void NetSceneBlocker::Attached()
{
	if (!Entity().IsOwner())
	{
		State()->AddCallback("WantBlockersOn", this, &NetSceneBlocker::HandleWantBlockersOnChanged);
	}
}

void NetSceneBlocker::SimulateOwner()
{
	State()->SetWantBlockersOn(m_WantBlockersOn);
}

void NetSceneBlocker::HandleWantBlockersOnChanged()
{
	TurnCollisionsOn(State()->WantBlockersOn());
}

void NetSceneBlocker::HandleClientCreated(ClientHolder&)
{
	StartFreezeTask();
}

void NetSceneBlocker::TurnSceneBlockersOn(bool inAreOn)
{
	const bool hasAuthority = NetworkingUtilities::HasAuthority();
	if (!hasAuthority && !GameDefs::GameMode::IsTutorial())
	{
		return;
	}
	TurnCollisionsOn(inAreOn);
	m_WantBlockersOn = inAreOn;
	if (hasAuthority)
	{
		StartFreezeTask();
	}
}

void NetSceneBlocker::TurnCollisionsOn(bool inAreOn)
{
	SetAllActive(m_Blockers, inAreOn);
}

void NetSceneBlocker::StartFreezeTask()
{
	StartTask(FreezeLater(++m_FreezeTaskID));
}

engine::Task NetSceneBlocker::FreezeLater(int inTaskId)
{
	Entity().SetFrozen(false);
	co_await engine::Seconds(THAWED_AFTER_CHANGE);
	while (inTaskId == m_FreezeTaskID)
	{
		Entity().SetFrozen(true);
		co_await engine::Seconds(FROZEN_SECONDS);
		if (inTaskId != m_FreezeTaskID)
		{
			break;
		}
		Entity().SetFrozen(false);
		co_await engine::Seconds(THAWED_SECONDS);
	}
}

// --- SceneBlockersManager ---

void SceneBlockersManager::HandleCreated()
{
	ComponentSingleton::HandleCreated();
	m_NetSceneBlocker = GetComponent<NetSceneBlocker>();
}

void SceneBlockersManager::HandleStarted()
{
	if (!NetworkingUtilities::IsMultiplayerRunning())
	{
		TurnSceneBlockersOn(false);
	}
}

void SceneBlockersManager::TurnSceneBlockersOn(bool inAreOn)
{
	if (m_NetSceneBlocker)
	{
		m_NetSceneBlocker->TurnSceneBlockersOn(inAreOn);
	}
}
