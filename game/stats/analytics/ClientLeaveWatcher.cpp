#include "game/stats/analytics/ClientLeaveWatcher.h"

#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"
#include "game/server/roster/ClientManager.h"
#include "game/stats/results/StatsSender.h"

namespace
{

const engine::Registration<ClientLeaveWatcher> CLIENT_LEAVE_WATCHER("ClientLeaveWatcher");

} // namespace

void ClientLeaveWatcher::HandleStarted()
{
	if (NetworkingUtilities::IsServer())
	{
		Holder().SetParent(nullptr); // its parent is destroyed with the scene
		Holder().SurviveSceneLoads();
		StartTask(StartWatching());
	}
}

engine::Task ClientLeaveWatcher::StartWatching()
{
	engine::Until isKnown(&ClientManager::GamemodeAndMapSet);
	co_await isKnown;
	if (!GameDefs::GameMode::IsTutorial() && ClientManager::Instance() != nullptr)
	{
		ClientManager::Instance()->OnClientLeaved.Add(this, &ClientLeaveWatcher::OnClientLeaved);
	}
}

void ClientLeaveWatcher::OnClientLeaved(ClientHolder& inClient)
{
	if (!m_IsMatchFinished && StatsSender::Instance() != nullptr)
	{
		StartTask(StatsSender::MarkClientsLoose(engine::Ref(&inClient)));
	}
}

void ClientLeaveWatcher::SetIsMatchFinished(bool inIsFinished)
{
	m_IsMatchFinished = inIsFinished;
	if (inIsFinished)
	{
		// From now on it is destroyed with the scene.
		Holder().SetParent(&engine::SceneObject::Create("Finished match"));
	}
}
