#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/match/interaction/TargetObjectClient.h"

#include <list>

namespace engine
{
class Connection;
class NetEntity;
} // namespace engine

struct ClientHolder;

// On the server: tells every client, and nobody else, what its player is using.
class TargetObjectManager final : public Singletons::ComponentSingleton<TargetObjectManager>
{
public:
	// What a client's own TargetObjectClient is to say.
	struct ClientHolder final : engine::Trackable, TargetObjectClient
	{
		engine::Ref<engine::Connection> m_Connection;
		engine::Ref<engine::NetEntity> m_PlayerEntity;
	};

	// None for no connection, and for one that is not registered.
	ClientHolder* GetClient(const engine::Connection* inConnection);
	void RegisterClient(engine::Connection& inConnection);
	void UnregisterClient(const engine::Connection* inConnection);

	// Nothing happens when there is no such client.
	void SetProgress(const engine::Connection* inConnection, float inProgress);
	void SetState(const engine::Connection* inConnection, TargetState inState);
	void SetTargetKind(const engine::Connection* inConnection, TargetKind inKind);

	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void HandleClientCreated(::ClientHolder& inClient);
	void HandleClientLeaved(::ClientHolder& inClient);
	// Those without a connection, and that one.
	void Remove(const engine::Connection* inConnection);

	std::list<ClientHolder> m_Clients;
};
