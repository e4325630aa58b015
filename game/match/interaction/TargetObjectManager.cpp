#include "game/match/interaction/TargetObjectManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/match/interaction/NetTargetState.h"
#include "game/net/schema/NetTemplates.h"
#include "game/server/roster/ClientManager.h"

#include <algorithm>

namespace
{

const engine::Registration<TargetObjectManager> TARGET_OBJECT_MANAGER_REGISTRATION("TargetObjectManager");

} // namespace

void TargetObjectManager::HandleEnabled()
{
	if (!NetworkingUtilities::IsServer())
	{
		return;
	}
	ClientManager* roster = ClientManager::Instance();
	if (roster == nullptr)
	{
		engine::Log::Error("ClientManager.Instance == null");
		return;
	}
	Listen(roster->OnClientCreated, &TargetObjectManager::HandleClientCreated);
	Listen(roster->OnClientLeaved, &TargetObjectManager::HandleClientLeaved);
}

void TargetObjectManager::HandleClientCreated(::ClientHolder& inClient)
{
	if (inClient.m_Connection)
	{
		RegisterClient(*inClient.m_Connection);
	}
}

void TargetObjectManager::HandleClientLeaved(::ClientHolder& inClient)
{
	UnregisterClient(inClient.m_Connection.Get());
}

TargetObjectManager::ClientHolder* TargetObjectManager::GetClient(const engine::Connection* inConnection)
{
	const auto found = std::find_if(m_Clients.begin(), m_Clients.end(), [&](const ClientHolder& inHolder) {
		return inHolder.m_Connection.Get() == inConnection;
	});
	return inConnection != nullptr && found != m_Clients.end() ? &*found : nullptr;
}

void TargetObjectManager::RegisterClient(engine::Connection& inConnection)
{
	Remove(nullptr);
	// Players get a new body in each round, but keep this entity.
	if (GetClient(&inConnection) != nullptr)
	{
		return;
	}
	ClientHolder& holder = m_Clients.emplace_back();
	holder.m_Connection = inConnection;
	holder.m_PlayerEntity = engine::Network::Instantiate(NetTemplates::NetTargetState);
	holder.m_PlayerEntity->AssignControl(inConnection);
	holder.m_PlayerEntity->GetComponent<NetTargetState>()->SetHolder(holder);
}

void TargetObjectManager::UnregisterClient(const engine::Connection* inConnection)
{
	Remove(inConnection);
}

void TargetObjectManager::Remove(const engine::Connection* inConnection)
{
	std::erase_if(m_Clients, [&](const ClientHolder& inHolder) {
		const bool isGone = !inHolder.m_Connection || inHolder.m_Connection.Get() == inConnection;
		if (isGone && inHolder.m_PlayerEntity)
		{
			engine::Network::Destroy(inHolder.m_PlayerEntity->Holder());
		}
		return isGone;
	});
}

void TargetObjectManager::SetProgress(const engine::Connection* inConnection, float inProgress)
{
	if (ClientHolder* client = GetClient(inConnection))
	{
		client->SetProgress(inProgress);
	}
}

void TargetObjectManager::SetState(const engine::Connection* inConnection, TargetState inState)
{
	if (ClientHolder* client = GetClient(inConnection))
	{
		client->SetState(inState);
	}
}

void TargetObjectManager::SetTargetKind(const engine::Connection* inConnection, TargetKind inKind)
{
	if (ClientHolder* client = GetClient(inConnection))
	{
		client->SetTargetKind(inKind);
	}
}
