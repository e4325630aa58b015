#pragma once

#include "engine/core/Trackable.h"
#include "game/net/schema/EventListeners.h"

#include <map>
#include <vector>

namespace engine
{
class NetEntity;
}

// The server of a match without a game: whoever has the right build joins, chooses a character and walks about. Stands
// in the map.
class BareMatch final : public GlobalEventListener
{
public:
	void HandleStarted() override;
	void ConnectRequest(const engine::EndPoint& inEndPoint, const engine::TokenHandle& inToken) override;
	void Connected(engine::Connection& inClient) override;
	void Disconnected(engine::Connection& inClient) override;
	void SceneLoadRemoteDone(engine::Connection& inClient) override;
	void OnEvent(CHS_SelectionRequestEvent& inEvent) override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<engine::SceneObject>> m_SpawnPoints;

	std::size_t m_SpawnCount = 0;
	std::map<std::uint32_t, engine::Ref<engine::NetEntity>> m_Bodies; // by connection
};
