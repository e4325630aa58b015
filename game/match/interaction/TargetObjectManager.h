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

// On the server: sends to each client what its player is using.
class TargetObjectManager final : public Singletons::ComponentSingleton<TargetObjectManager>
{
public:
	// Values for the `TargetObjectClient` of one client.
	struct ClientHolder final : engine::Trackable, TargetObjectClient
	{
		engine::Ref<engine::Connection> m_Connection;
		engine::Ref<engine::NetEntity> m_PlayerEntity;
	};

	// Returns nullptr if there is no connection or it isn't registered.
	ClientHolder* GetClient(const engine::Connection* inConnection);
	void RegisterClient(engine::Connection& inConnection);
	void UnregisterClient(const engine::Connection* inConnection);

	// The setters ignore unknown clients.
	void SetProgress(const engine::Connection* inConnection, float inProgress);
	void SetState(const engine::Connection* inConnection, TargetState inState);
	void SetTargetKind(const engine::Connection* inConnection, TargetKind inKind);

	void HandleEnabled() override;

private:
	void HandleClientCreated(::ClientHolder& inClient);
	void HandleClientLeaved(::ClientHolder& inClient);
	// Also removes clients that have lost their connection.
	void Remove(const engine::Connection* inConnection);

	std::list<ClientHolder> m_Clients;
};
